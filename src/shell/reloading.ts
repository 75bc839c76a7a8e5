/** Kept for the tab alone: the app to come back to. */
const RESUME_KEY = 'tavelo-resume'

let isReloading = false

/** Loads the page anew and comes back to the app with this id; without one, to the home screen. */
export function reloadInApp(id: string | null = null): void {
  if (isReloading) return
  isReloading = true
  try {
    sessionStorage.setItem(RESUME_KEY, id ?? '')
  } finally {
    location.reload()
  }
}

/** The app that was open when the page was loaded anew. It is told once. */
export function appToResume(): string | null {
  try {
    const id = sessionStorage.getItem(RESUME_KEY)
    sessionStorage.removeItem(RESUME_KEY)
    return id
  } catch {
    // Without a storage, the page starts at home.
    return null
  }
}
