/** What `$name` stands for in one workout of a family: a number, or a time such as "1:30". */
export type Variables = Readonly<Record<string, string>>;

export function readVariables(text: string): Variables {
  return Object.fromEntries([...text.matchAll(/(\w+)=(\S+)/g)].map(([, name, value]) => [name, value]));
}

/** Puts the values into a line of the course. An unknown name stays, and the line cannot be read. */
export function fillIn(text: string, variables: Variables): string {
  return text.replace(/\$(\w+)/g, (name, key: string) => variables[key] ?? name);
}

/** "1:30" or "1:00:00" in seconds. */
export function readTime(text: string): number {
  return text.split(':').reduce((total, part) => total * 60 + Number(part), 0);
}

const NUMBERS = ['no', 'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten', 'eleven', 'twelve'];

/** Puts the values into a sentence: "$count climbs of $time" becomes "Three climbs of 90 seconds". */
export function speak(text: string, variables: Variables): string {
  return text.replace(/(^|[.!?:] )?\$(\w+)/g, (name, start: string | undefined, key: string) => {
    const value = variables[key];
    if (value === undefined) return name;
    const words = value.includes(':') ? speakTime(readTime(value)) : (NUMBERS[Number(value)] ?? value);
    return start === undefined ? words : start + words[0]!.toUpperCase() + words.slice(1);
  });
}

function speakTime(seconds: number): string {
  if (seconds < 60 || (seconds < 120 && seconds % 60 > 0)) return `${seconds} seconds`;
  const minutes = seconds / 60;
  if (minutes === 1) return 'one minute';
  if (Number.isInteger(minutes)) return `${NUMBERS[minutes] ?? minutes} minutes`;
  return `${Math.floor(minutes)}:${String(seconds % 60).padStart(2, '0')} minutes`;
}
