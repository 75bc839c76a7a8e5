/*
 * Plays the frequencies of the current scene through Web Audio, either as three separate tones or
 * as the glide heard by the lateral observer. Each play button reads the scene when pressed,
 * builds a list of tones and hands it to playToneSequence, which schedules it on a new audio
 * context. `playing` holds the one context in use, and the status message changes along with it.
 */
import { tgButton, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatMeasure } from '../../kit/format.ts'
import type { DopplerScene } from './pass.ts'
import { formatFrequency } from './texts.ts'

/** So many seconds of a frequency, reached by a glide if `rampa`. What no ear can hear is silence. */
interface Tone {
  /**
   * NaN serves as a pause: it fails both comparisons of the audible range, as Infinity fails the
   * upper one.
   */
  f: number
  dur: number
  rampa?: boolean
}

/** The sound buttons and the line that says what is playing. */
export function createSoundControls(scene: () => DopplerScene) {
  const message = h('p.dp-sonido', { role: 'status' }, 'Sonido apagado: pulsa «Escuchar» (volumen bajo).')
  let playing: AudioContext | null = null

  function stopSound(text: string) {
    playing?.close().catch(() => {})
    playing = null
    message.classList.remove('is-on')
    message.textContent = text
  }

  function playToneSequence(tones: readonly Tone[], text: string) {
    if (!('AudioContext' in window))
      return stopSound('Este navegador no puede reproducir sonido (sin Web Audio).')
    // Ends the previous sequence before a new one starts. It also clears the `is-on` class, so the
    // class has to be added afterwards.
    stopSound(text)
    const audio = new AudioContext()
    playing = audio
    message.classList.add('is-on')
    schedule(audio, tones).onended = () => {
      // A sequence that was stopped or replaced may still report its end; the comparison keeps it
      // from silencing its successor.
      if (playing === audio) stopSound('Terminó. Pulsa «Escuchar» para repetir.')
    }
  }

  function playThreeTones() {
    const { base, analysis } = scene()
    const gap = { f: NaN, dur: 0.2 }
    const tone = (f: number) => ({ f, dur: 0.9 })
    playToneSequence(
      [tone(base.f), gap, tone(analysis.delante), gap, tone(analysis.detras)],
      `Suena: f = ${formatMeasure(base.f, 'Hz')} → delante ${formatFrequency(analysis.delante)} → detrás ${formatFrequency(analysis.detras)} (0,9 s cada uno; fuera de 20 Hz–20 kHz o sin sonido: silencio).`,
    )
  }

  function playPass() {
    const { f1 } = scene().curva
    // Trims the silent ends. With no finite value both searches give -1, and slice(-1, 0) is
    // empty.
    const heard = f1.slice(f1.findIndex(Number.isFinite), f1.findLastIndex(Number.isFinite) + 1)
    if (!heard.length) return stopSound('El observador lateral no oye nada en este recorrido.')
    // Thins the curve to short glides that add up to about 3.2 s: 500 values give a stride of 3,
    // so 166 glides of 0.0192 s each.
    const stride = Math.max(1, Math.floor(heard.length / 160))
    const glides = heard
      .filter((_, at) => at > 0 && at % stride === 0)
      .map((f) => ({ f, dur: (3.2 * stride) / heard.length, rampa: true }))
    // The brief first tone fixes the frequency from which the first glide departs.
    playToneSequence(
      [{ f: heard[0]!, dur: 0.05 }, ...glides],
      `Suena la pasada que oye el observador lateral en 3,2 s (de ${formatMeasure(heard[0]!, 'Hz')} a ${formatMeasure(heard.at(-1)!, 'Hz')}).`,
    )
  }

  const stop = () => stopSound('Sonido detenido.')
  const buttons = tgRow(
    tgButton('♪ Escuchar f, f′ delante y detrás', playThreeTones),
    tgButton('♪ La pasada (lateral)', playPass),
    tgButton('■ Parar', stop),
  )
  return { el: h('div', {}, buttons, message), silence: () => void (playing && stop()) }
}

function schedule(audio: AudioContext, tones: readonly Tone[]): OscillatorNode {
  const oscillator = new OscillatorNode(audio)
  const volume = new GainNode(audio, { gain: 0 })
  oscillator.connect(volume).connect(audio.destination)
  const isAudible = ({ f }: Tone) => f >= 20 && f <= 20_000
  let now = audio.currentTime + 0.06
  oscillator.frequency.setValueAtTime(tones.find(isAudible)?.f ?? 440, now)
  oscillator.start(now)
  for (const tone of tones) {
    const end = now + tone.dur
    // Approaching the level exponentially instead of jumping to it avoids clicks.
    volume.gain.setTargetAtTime(isAudible(tone) ? 0.06 : 0, now, 0.015)
    // A ramp starts from the previous frequency event, so consecutive glides join without steps.
    if (isAudible(tone) && tone.rampa) oscillator.frequency.linearRampToValueAtTime(tone.f, end)
    else if (isAudible(tone)) {
      oscillator.frequency.setValueAtTime(tone.f, now)
      // Fades out just before the end, so that the next tone can change frequency quietly. For the
      // 0.05 s tone that opens the pass, this falls before its own rise, which then prevails, and
      // the sound runs on into the glide.
      volume.gain.setTargetAtTime(0, Math.max(0, end - 0.06), 0.015)
    }
    now = end
  }
  volume.gain.setTargetAtTime(0, now, 0.02)
  // Leaves time for the last fade; stopping is also what triggers `onended`.
  oscillator.stop(now + 0.25)
  return oscillator
}
