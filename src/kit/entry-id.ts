/** What a line says that was saved while its answer was on its way. */
export const INTERRUPTED = 'Este cálculo no terminó: se cerró la página, o sigue en otra ventana.'

/** An id that no other window gives: the histories of two are joined by it. */
export const newEntryId = (): string => `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`
