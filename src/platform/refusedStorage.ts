// Must be imported first. Development builds of our libraries read `localStorage` while they load, which throws where
// the browser blocks storage.
if (import.meta.env.DEV) {
  try {
    void localStorage
  } catch {
    Object.defineProperty(window, 'localStorage', { value: undefined })
  }
}
