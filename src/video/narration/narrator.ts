import { examController } from '../../shell/exam/controller.ts'
import { type Clip, clipAddress, clipFor } from './clips.ts'
import silence from './silence.wav?url'
import { chooseVoice, languageOf } from './voices.ts'

/** What reads a sentence: its recording, the device's voice, or nothing. */
export type Narration = 'clip' | 'sistema' | 'ninguna'

export interface SpeakOptions {
  /** Seconds of the beat that have passed. */
  desde: number
  vel: number
  /** The sentence was taken on, and then could not be read after all. */
  onFailure(): void
}

export type Narrator = ReturnType<typeof createNarrator>

/** The device's voice cannot begin in mid-sentence: later than this into a beat it keeps quiet. */
const LATEST_START = 0.6

/** Reads one sentence at a time. Nothing that the platform refuses comes out of here as an exception. */
export function createNarrator() {
  const speech: SpeechSynthesis | undefined = globalThis.speechSynthesis
  let audio: HTMLAudioElement | undefined
  let isUnlocked = false
  /** What is being read. Whatever an earlier reading still reports is dropped. */
  let reading: Clip | SpeechSynthesisUtterance | undefined

  /** Chosen anew for each sentence: the list of voices comes late, and the network comes and goes. */
  function voice() {
    try {
      return chooseVoice(speech?.getVoices() ?? [], navigator.onLine && examController.allowsNetwork())
    } catch {
      return undefined
    }
  }

  function speakBeat(text: string, options: SpeakOptions): Narration {
    stopNarration()
    const clip = clipFor(text)
    if (!clip || !audio) return speakWithVoice(text, options)
    playClip(audio, clip, options, () => {
      if (speakWithVoice(text, options) === 'ninguna') options.onFailure()
    })
    return 'clip'
  }

  function playClip(player: HTMLAudioElement, clip: Clip, { desde, vel }: SpeakOptions, onLost: () => void) {
    reading = clip
    player.onloadedmetadata = () => {
      if (reading === clip && desde > 0.05) player.currentTime = Math.min(desde, clip[1] - 0.05)
    }
    player.onerror = () => {
      if (reading !== clip) return
      stopNarration()
      onLost()
    }
    player.src = clipAddress(clip)
    setRate(vel)
    // A clip that is refused stays paused, and so holds nothing up.
    player.play().catch(() => {})
  }

  function speakWithVoice(text: string, { desde, vel, onFailure }: SpeakOptions): Narration {
    const chosen = voice()
    if (!speech || !chosen || desde >= LATEST_START) return 'ninguna'
    try {
      const utterance = new SpeechSynthesisUtterance(text)
      utterance.voice = chosen
      utterance.lang = languageOf(chosen)
      utterance.rate = Math.min(1.6, 0.98 * vel)
      utterance.onerror = () => {
        if (reading !== utterance) return
        reading = undefined
        onFailure()
      }
      reading = utterance
      speech.speak(utterance)
      return 'sistema'
    } catch {
      reading = undefined
      return 'ninguna'
    }
  }

  function isNarrating(): boolean {
    if (!reading) return false
    return 'text' in reading ? speech!.speaking : !audio!.paused && !audio!.ended
  }

  function stopNarration() {
    const stopped = reading
    reading = undefined
    if (!stopped) return
    if ('text' in stopped) speech!.cancel()
    else audio!.pause()
  }

  /** A clip follows at once; the device's voice, from its next sentence. */
  function setRate(vel: number) {
    if (!audio) return
    audio.defaultPlaybackRate = vel
    audio.playbackRate = vel
  }

  /** Phones let an element sound by itself only after it has once been played by a tap. */
  function unlockAudio() {
    if (isUnlocked) return
    stopNarration()
    audio ??= new Audio()
    audio.onplaying = () => {
      isUnlocked = true
    }
    audio.src = silence
    audio.play().catch(() => {})
  }

  // Browsers begin to gather their voices when they are first asked.
  voice()

  return {
    speakBeat,
    isNarrating,
    stopNarration,
    setRate,
    unlockAudio,
    /** What would read the text from its start. */
    readerOf: (text: string): Narration => (clipFor(text) ? 'clip' : voice() ? 'sistema' : 'ninguna'),
    onVoicesChanged: (listener: () => void) => speech?.addEventListener?.('voiceschanged', listener),
  }
}
