import { clamp } from '../../engines/numeric/clamp.ts'
import { prefetchClip } from '../narration/clips.ts'
import type { Narration, Narrator } from '../narration/narrator.ts'
import type { Beat, VT } from '../timeline.ts'
import type { VideoPlayerState } from './saved-state.ts'

export type Film = typeof VT

export interface PlaybackListener {
  /** The viewer has changed something; the mere passing of time is not told. */
  onChange(): void
  /** A sentence has begun: read aloud, or left without a voice. */
  onSentence(isHeard: boolean): void
  save(state: VideoPlayerState): void
}

/** A stalled page goes on where it was. */
const LONGEST_STEP = 0.1
/** How long before the end of its beat the picture waits for the voice. */
const HOLD_MARGIN = 0.05

/** The film's clock, and the narration that keeps step with it. It knows no screen. */
export class Playback {
  isPlaying = false
  /** The beat whose narration has been begun, or found impossible. */
  private narrated?: { beat: Beat; isHeard: boolean; waited: number; by?: Narration }
  /** A sentence of the device's voice that a pause has cut off. That voice cannot go on in mid-sentence. */
  private cutOff?: Beat
  private hasToldOfNoVoice = false

  constructor(
    private readonly film: Film,
    private readonly narrator: Narrator,
    readonly state: VideoPlayerState,
    private readonly listener: PlaybackListener,
  ) {
    narrator.onVoicesChanged(() => {
      if (this.narrated?.isHeard === false) this.narrated = undefined
    })
  }

  /** Starts a viewing, paused at the place where the last one ended. */
  begin(): void {
    this.hasToldOfNoVoice = false
    this.seekTo(this.state.t)
  }

  play(): void {
    if (this.isPlaying) return
    const { state, narrator } = this
    narrator.unlockAudio()
    if (state.t >= this.film.total - 0.01) state.t = 0
    const { beat, start } = this.current()
    if (this.cutOff === beat) state.t = Math.min(state.t, start + 0.01)
    this.isPlaying = true
    // At once: phones let a page speak only from within a tap.
    this.narrate()
    this.listener.onChange()
  }

  /** What the device's voice has begun it says again from the start of the sentence; what it has said it does not repeat. */
  pause(): void {
    this.isPlaying = false
    const { narrated } = this
    const isCut = this.narrator.isNarrating()
    this.silence()
    if (narrated?.by === 'sistema') {
      if (isCut) this.cutOff = narrated.beat
      else this.narrated = narrated
    }
    this.listener.save(this.state)
    this.listener.onChange()
  }

  toggle(): void {
    if (this.isPlaying) this.pause()
    else this.play()
  }

  seekTo(t: number): void {
    this.state.t = Math.max(0, Math.min(t, this.film.total - 0.001))
    this.silence()
    if (!this.isPlaying) this.listener.save(this.state)
    this.listener.onChange()
  }

  /** Plays from the start of the chapter with that index, or of the nearest that exists. */
  playChapter(index: number): void {
    this.seekToChapter(index)
    this.play()
  }

  /** Going back first returns to the start of a chapter that is under way. */
  jumpChapter(by: 1 | -1): void {
    const { i, lt } = this.film.ubicar(this.state.t)
    if (by < 0) this.seekToChapter(lt > 2 ? i : i - 1)
    else if (i + 1 < this.film.escenas.length) this.seekToChapter(i + 1)
  }

  choose(choices: Partial<Omit<VideoPlayerState, 't'>>): void {
    Object.assign(this.state, choices)
    if (!this.state.voz) this.silence()
    this.narrator.setRate(this.state.vel)
    this.listener.save(this.state)
    this.listener.onChange()
  }

  /** Lets that many seconds of the viewer's time pass. At its end the film stops and rewinds. */
  advance(seconds: number): void {
    if (!this.isPlaying) return
    this.state.t = this.held(this.state.t + clamp(seconds, 0, LONGEST_STEP) * this.state.vel)
    if (this.state.t < this.film.total) this.narrate()
    else {
      this.state.t = 0
      this.pause()
    }
  }

  /** The picture waits for a sentence that outlasts its beat, but for one more beat's length at most: voices hang. */
  private held(next: number): number {
    if (!this.narrated || !this.narrator.isNarrating()) return next
    const { beat, start } = this.current()
    const limit = Math.max(this.state.t, start + beat.d - HOLD_MARGIN)
    if (next <= limit || this.narrated.waited >= beat.d) return next
    this.narrated.waited += next - limit
    return limit
  }

  private narrate() {
    const { beat, start, following } = this.current()
    if (!this.state.voz || this.narrated?.beat === beat) return
    const text = spokenText(beat)
    const narrated: typeof this.narrated = { beat, isHeard: true, waited: 0 }
    this.narrated = narrated
    this.cutOff = undefined
    const onFailure = () => {
      narrated.isHeard = false
      const hasNoVoice = !this.narrator.hasVoice()
      if (!hasNoVoice || !this.hasToldOfNoVoice) this.listener.onSentence(false)
      this.hasToldOfNoVoice ||= hasNoVoice
    }
    const options = { desde: this.state.t - start, vel: this.state.vel, onFailure }
    narrated.by = this.narrator.speakBeat(text, options)
    if (narrated.by === 'ninguna') onFailure()
    else if (narrated.isHeard) this.listener.onSentence(true)
    if (following) prefetchClip(spokenText(following))
  }

  private silence() {
    this.narrated = this.cutOff = undefined
    this.narrator.stopNarration()
  }

  private seekToChapter(index: number) {
    const { escenas } = this.film
    this.seekTo(escenas[Math.max(0, Math.min(index, escenas.length - 1))]!.inicio + 0.01)
  }

  private current() {
    const { i, bi, sc } = this.film.ubicar(this.state.t)
    const beat = sc.beats[bi]!
    const following = sc.beats[bi + 1] ?? this.film.escenas[i + 1]?.beats[0]
    return { beat, start: sc.inicio + beat.s, following }
  }
}

const spokenText = ({ t, v }: Beat) => v ?? t
