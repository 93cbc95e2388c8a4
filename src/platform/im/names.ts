/** Removes characters that change the text direction. In a name they would garble the text around it. */
export const plainName = (name: string) => name.replace(/[\u202A-\u202E\u2066-\u2069]/g, '')

/**
 * A name within a sentence of the app, cut to the 16 characters that the profile allows. A nickname in a group can have any length, so it
 * could pose as a message of the app.
 */
export const briefName = (name: string) => [...plainName(name).replace(/\s+/g, ' ').trim()].slice(0, 16).join('')
