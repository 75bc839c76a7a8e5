import { attempt } from './records/storage.ts'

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

/** The app that was open when the page was loaded anew. It is told once; without a storage, the page starts at home. */
export function appToResume(): string | null {
  const id = attempt(() => sessionStorage.getItem(RESUME_KEY), null)
  if (id !== null) sessionStorage.removeItem(RESUME_KEY)
  return id
}
