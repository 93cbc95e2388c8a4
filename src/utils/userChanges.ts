let changeCount = 0

/** Call after each change that the user makes at the backend. Only then may rows disappear from lists of the user's own records. */
export const noteUserChange = () => void changeCount++
export const countUserChanges = () => changeCount
