/** Signs that turn the direction of text would rewrite the line around a name. */
export const plainName = (name: string) => name.replace(/[\u202A-\u202E\u2066-\u2069]/g, '')
