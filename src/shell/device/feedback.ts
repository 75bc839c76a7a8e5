import { currentSettings } from '../settings.ts'

let audio: AudioContext | undefined

/** The click and the tremble of a key, for those who have switched them on. */
export function playKeyFeedback(): void {
  const { keySound, keyVibrate } = currentSettings()
  if (keyVibrate) navigator.vibrate?.(8)
  if (keySound) playClick()
}

function playClick() {
  try {
    audio ??= new AudioContext()
    const now = audio.currentTime
    const tone = new OscillatorNode(audio, { type: 'square', frequency: 1800 })
    const volume = new GainNode(audio, { gain: 0.04 })
    volume.gain.setValueAtTime(0.04, now)
    volume.gain.exponentialRampToValueAtTime(0.0001, now + 0.025)
    tone.connect(volume).connect(audio.destination)
    tone.start(now)
    tone.stop(now + 0.03)
  } catch {
    // A key without its click still types.
  }
}
