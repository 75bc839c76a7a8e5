import { translate } from '../texts.ts'
import { setStyle } from './dom.ts'

/** Tells wherever an answer of the algebra engine is waited for (`.busy.for-algebra`) how much of the engine has come. */
export function showArrival(arrived: string | undefined): void {
  const text = arrived && JSON.stringify(translate('shell.cas.arriving', { arrived }))
  setStyle(document.documentElement, '--algebra-arriving', text || 'none')
}
