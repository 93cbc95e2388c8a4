/** Removes characters that change the text direction. In a name they would garble the text around it. */
export const plainName = (name: string) => name.replace(/[\u202A-\u202E\u2066-\u2069]/g, '')
