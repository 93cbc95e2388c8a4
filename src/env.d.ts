/** False in a build for users (`vite build --mode users`); absent when the sandbox itself imports the catalogues. */
declare const __SANDBOX__: boolean | undefined
/** As in `package.json`. */
declare const __APP_VERSION__: string
