export interface StandInVoice {
  /** Every sentence that was begun, and how it went on. */
  said: { text: string; rate: number; end?: 'finished' | 'cut' | 'failed' }[]
  finish(): void
  fail(): void
  setVoices(voices: { lang: string; localService: boolean }[]): void
}

declare global {
  var standIn: StandInVoice
}

/** Puts a speech synthesis in place whose sentences last until the test ends them. It can be sent to a page as it is. */
export function installStandInVoice(languages: string[]): void {
  let voices = languages.map((lang) => ({ lang, localService: true }))
  let current: SpeechSynthesisUtterance | undefined
  const end = (how: 'finished' | 'cut' | 'failed') => {
    if (!current) return
    const utterance = current
    current = undefined
    speech.speaking = false
    standIn.said.at(-1)!.end = how
    // Browsers report a sentence that was cut off as an error too.
    if (how !== 'finished') utterance.onerror?.({} as SpeechSynthesisErrorEvent)
  }
  const speech = Object.assign(new EventTarget(), {
    speaking: false,
    getVoices: () => voices.map((voice) => ({ name: 'Voz', ...voice })),
    cancel: () => end('cut'),
    speak(utterance: SpeechSynthesisUtterance) {
      current = utterance
      speech.speaking = true
      standIn.said.push({ text: utterance.text, rate: utterance.rate })
    },
  })
  globalThis.standIn = {
    said: [],
    finish: () => end('finished'),
    fail: () => end('failed'),
    setVoices(list) {
      voices = list
      speech.dispatchEvent(new Event('voiceschanged'))
    },
  }
  Object.defineProperty(globalThis, 'speechSynthesis', { value: speech, configurable: true })
  Object.assign(globalThis, {
    SpeechSynthesisUtterance: function (this: { text: string }, text: string) {
      this.text = text
    },
  })
}
