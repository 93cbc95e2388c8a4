let changeCount = 0

/** Call after each change that the user makes at the backend: rows of their own lists may have changed. */
export const noteUserChange = () => void changeCount++
export const countUserChanges = () => changeCount
