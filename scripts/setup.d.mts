/** The folder of the project, with a slash at its end. */
export declare const root: string;

/** Runs a program in that folder, and waits for its end. A failure ends this process. */
export declare function run(command: string, args: readonly string[], options?: { readonly cwd?: string }): void;
