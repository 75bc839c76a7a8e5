import type { IconName } from './kit/icons.ts'

/** One sentence of the narration. */
export interface Beat {
  /** The subtitle, with symbols and numbers as they are written. */
  t: string
  /** The same sentence in words alone, for the voice. Without it the subtitle is spoken. */
  v?: string
  /** Seconds, where the picture needs longer than the sentence does. */
  atLeast?: number
}

/** A chapter as it is written: a few sentences, and a picture that is a function of time alone. */
export interface VideoScene {
  /** The title. */
  ch: string
  icono: IconName
  /** The apps that it teaches: an app's help starts the first chapter that names it. */
  app?: string | readonly string[]
  beats: readonly Beat[]
  /** Paints the frame of 1280 × 720. `p` is the fraction of the chapter that has run, `lt` the same in seconds. */
  draw(ctx: CanvasRenderingContext2D, p: number, k: SceneCues, lt: number): void
  /** Fetches what `draw` reads and cannot import. Until it has ended, the chapter is shown without its picture. */
  prepare?(): Promise<unknown>
  /** The label over the title, in place of its part's. */
  bloque?: string
  /** No footer is painted over it. */
  sinPie?: boolean
  /** A rainbow shimmers in the background. */
  arcoiris?: boolean
}

/** What a chapter knows of its own place in the film. */
export interface SceneCues {
  /** The fraction of the chapter at which a beat has run `frac` of its length; past the last beat, the last. */
  b(beat: number, frac?: number): number
  /** How many beats it has. */
  beats: number
  /** Its number, of `total`. */
  n: number
  total: number
  ch: string
  bloque: string
  icono: IconName
  /** Its length in seconds. */
  dur: number
  /** All chapters of the film, for one that shows their list. */
  capitulos(): ChapterInfo[]
}

/** A beat that starts `s` seconds into its chapter and lasts `d`. */
export interface TimedBeat extends Beat {
  s: number
  d: number
}

/** A chapter that starts `inicio` seconds into the film and lasts `dur`. */
export interface TimedScene extends VideoScene {
  bloque: string
  inicio: number
  dur: number
  beats: TimedBeat[]
  k: SceneCues
}

/** An instant of the film: `lt` seconds into chapter `i`, which is `sc`, during its beat `bi`. */
export interface FrameLocation {
  i: number
  bi: number
  sc: TimedScene
  lt: number
}

/** A line of the list of chapters; `n` counts from 1. */
export interface ChapterInfo {
  n: number
  ch: string
  icono: IconName
  inicio: number
}
