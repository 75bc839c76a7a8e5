/** An id that no other window gives: the histories of two are joined by it. */
export const newEntryId = (): string => `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`
