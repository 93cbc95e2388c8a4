let deeds = 0

/** The user has changed something at the backend: their own lists may hold other rows now. */
export const noteDeed = () => void deeds++
export const countDeeds = () => deeds
