// Imported first: the developer tools within our libraries read `localStorage` as soon as they load, and where the
// browser refuses it that would keep the app from starting. A build leaves those tools out.
if (import.meta.env.DEV) {
  try {
    void localStorage
  } catch {
    Object.defineProperty(window, 'localStorage', { value: undefined })
  }
}
