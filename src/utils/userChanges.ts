let deeds = 0

/** The user has changed something at the backend: their own lists may hold other rows now. */
export const noteUserChange = () => void deeds++
export const countUserChanges = () => deeds
