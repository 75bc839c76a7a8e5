import { examController } from '../../shell/exam/controller.ts'
import { areAtHand, type Clip, clipAddress, clipFor } from './clips.ts'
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

  /** The device's own voice sounds better than the clips, but it cannot begin in mid-sentence. */
  function speakBeat(text: string, options: SpeakOptions): Narration {
    stopNarration()
    if (speakWithVoice(text, options)) return 'sistema'
    return playClip(text, options) ? 'clip' : 'ninguna'
  }

  function speakWithVoice(text: string, options: SpeakOptions): boolean {
    const chosen = voice()
    if (!speech || !chosen || options.desde >= LATEST_START) return false
    try {
      const utterance = new SpeechSynthesisUtterance(text)
      utterance.voice = chosen
      utterance.lang = languageOf(chosen)
      utterance.rate = Math.min(1.6, 0.98 * options.vel)
      utterance.onerror = () => {
        if (reading !== utterance) return
        reading = undefined
        if (!playClip(text, options)) options.onFailure()
      }
      reading = utterance
      speech.speak(utterance)
      return true
    } catch {
      reading = undefined
      return false
    }
  }

  function playClip(text: string, { desde, vel, onFailure }: SpeakOptions): boolean {
    const clip = clipFor(text)
    if (!clip || !audio || !areAtHand()) return false
    const player = audio
    reading = clip
    player.onerror = () => {
      if (reading !== clip) return
      stopNarration()
      onFailure()
    }
    // The player begins there by itself: not a sound is heard of what comes before.
    player.src = clipAddress(clip) + (desde > 0.05 ? `#t=${Math.min(desde, clip[1] - 0.05)}` : '')
    setRate(vel)
    // A clip that is refused stays paused, and so holds nothing up.
    player.play().catch(() => {})
    return true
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
    hasVoice: () => Boolean(voice()),
    onVoicesChanged: (listener: () => void) => speech?.addEventListener?.('voiceschanged', listener),
  }
}
