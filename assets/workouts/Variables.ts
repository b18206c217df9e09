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

const NUMBERS = [
  'no',
  'one',
  'two',
  'three',
  'four',
  'five',
  'six',
  'seven',
  'eight',
  'nine',
  'ten',
  'eleven',
  'twelve',
];

/** Puts the values into a sentence: "$count climbs of $time" becomes "Three climbs of 90 seconds". */
export function speak(text: string, variables: Variables): string {
  return text.replace(/\$(\w+)( times)?/g, (name, key: string, times: string | undefined, at: number) => {
    const value = variables[key];
    if (value === undefined) return name;
    const words = value.includes(':') ? speakTime(readTime(value)) : speakNumber(value, times ?? '');
    const beginsSentence = /(^|[.!?] )$/.test(text.slice(0, at));
    return beginsSentence ? words[0]!.toUpperCase() + words.slice(1) : words;
  });
}

function speakNumber(value: string, times: string): string {
  if (times && value === '1') return 'once';
  if (times && value === '2') return 'twice';
  return (NUMBERS[Number(value)] ?? value) + times;
}

function speakTime(seconds: number): string {
  if (seconds < 60 || (seconds < 120 && seconds % 60 > 0)) return `${seconds} seconds`;
  if (seconds >= 3600) return speakHours(Math.floor(seconds / 3600), seconds % 3600);
  const minutes = seconds / 60;
  if (minutes === 1) return 'one minute';
  if (Number.isInteger(minutes)) return `${NUMBERS[minutes] ?? minutes} minutes`;
  const whole = Math.floor(minutes);
  if (seconds % 60 === 30) return `${NUMBERS[whole] ?? whole} and a half minutes`;
  return `${NUMBERS[whole] ?? whole} minutes and ${seconds % 60} seconds`;
}

function speakHours(hours: number, seconds: number): string {
  const whole = hours === 1 ? 'an hour' : `${NUMBERS[hours]} hours`;
  if (seconds === 0) return whole;
  if (seconds === 1800) return hours === 1 ? 'an hour and a half' : `${NUMBERS[hours]} and a half hours`;
  return `${whole} and ${speakTime(seconds)}`;
}
