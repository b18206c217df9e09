/** The program file of an installed browser: the one named by CHROMIUM_PATH, else one on the PATH. */
export declare function findChromium(): string | null;
