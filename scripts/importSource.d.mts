/**
 * The caller names the module's type, and nothing checks it at run time.
 */
export declare function importSource<Module>(path: string): Promise<Module>;
