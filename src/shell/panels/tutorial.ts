/** A chapter of the narrated tutorial; `inicio` is its start in seconds. */
export interface TutorialChapter {
  n: number
  ch: string
  inicio: number
}

/** The narrated tutorial, a module of its own that loads when it is first asked for. */
export interface Tutorial {
  abrirVideo(options: TutorialOptions): Promise<void>
  /** True while the player covers the page and wants every key. */
  videoGrande(): boolean
  capitulos(): TutorialChapter[]
}

/** Where the tutorial starts: at a chapter, or at the first one about an app. */
export interface TutorialOptions {
  capitulo?: number
  app?: string
}

export type LoadTutorial = () => Promise<Tutorial>

/** Minutes and seconds, both cut short: 75.9 is 1:15. */
export function formatFilmTime(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`
}
