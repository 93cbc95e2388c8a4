/** False in production builds (`vite build --mode users`). Undefined when the sandbox imports files of the app directly. */
declare const __SANDBOX__: boolean | undefined
/** The version in `package.json`. */
declare const __APP_VERSION__: string
