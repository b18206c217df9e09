/** Lets a developer reach an object by name in the browser's console. */
export function exposeForDebugging(name: string, handle: object): void {
  Object.assign(globalThis, { [name]: handle });
}
