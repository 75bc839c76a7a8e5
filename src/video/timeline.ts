import { appRegistry } from '../shell/apps/registry.ts'
import { VERSION } from '../shell/version.ts'
import type { Beat, ChapterInfo, FrameLocation, TimedScene, VideoScene } from './chapter.ts'
import { paintFrame } from './frame.ts'
import { vtClamp } from './kit/timing.ts'
import { lessonsOf, PART_LABELS } from './lessons/parts.ts'
import { clipFor } from './narration/clips.ts'

export type * from './chapter.ts'

/** Seconds of silence before a chapter's first sentence, and after its last. */
const LEAD_IN = 0.6
const TAIL = 0.9
const PARTS = Object.keys(PART_LABELS).sort()

/** The film's clock: where every chapter and sentence lies in time, and the frame of any instant. */
export const VT = {
  partes: Object.fromEntries(PARTS.map((key) => [key, lessonsOf(key)])) as Record<string, VideoScene[]>,
  /** The film is the parts that the list called `lista` names. */
  listas: { tutorial: PARTS } as Record<string, string[]>,
  lista: 'tutorial',
  bloques: { ...PART_LABELS },
  /** Added to the chapter numbers that headings show. */
  desde: 0,
  /** Empty until the film is built. */
  escenas: [] as TimedScene[],
  /** Seconds. */
  total: 0,

  /** Lays the chapters out in time; again after `lista` or `partes` have changed. */
  construir(): TimedScene[] {
    const records = (VT.listas[VT.lista] ?? []).flatMap((key) =>
      (VT.partes[key] ?? []).map((record) => ({ ...record, bloque: record.bloque ?? VT.bloques[key] ?? '' })),
    )
    VT.total = 0
    VT.escenas = records.map((record, i) => {
      const scene = timeScene(record, VT.total, i + 1 + VT.desde, records.length)
      VT.total += scene.dur
      return scene
    })
    return VT.escenas
  },

  /** An instant on a boundary belongs to what begins there; one outside the film, to its nearer end. */
  ubicar(t: number): FrameLocation {
    const scenes = built()
    const i = Math.max(
      0,
      scenes.findLastIndex(({ inicio }) => inicio <= t),
    )
    const sc = scenes[i]!
    // Compared in film time, as whoever seeks a beat adds it up: `t - inicio` may round to just before `s`.
    const bi = Math.max(
      0,
      sc.beats.findLastIndex(({ s }) => sc.inicio + s <= t),
    )
    return { i, bi, sc, lt: vtClamp(t - sc.inicio, 0, sc.dur) }
  },

  capitulos(): ChapterInfo[] {
    return built().map(({ ch, icono, inicio }, i) => ({ n: i + 1, ch, icono, inicio }))
  },

  /** Paints the instant `t` on a canvas of `w` × `h` pixels. Wait for `loadFilmFonts` first. */
  dibujar(
    ctx: CanvasRenderingContext2D,
    t: number,
    w: number,
    h: number,
    { subtitulos = false } = {},
  ): FrameLocation {
    const at = VT.ubicar(t)
    paintFrame(ctx, at, { w, h, subtitulos, progress: vtClamp(t / (VT.total || 1)) })
    return at
  },

  ver: () => VERSION,
  apps: () => appRegistry.list().length,
}

/** Seconds: a voice says some 14 characters in one, and then breathes. Where the recorded one is slower, it ends too. */
function beatDuration({ t, v = t, atLeast = 0 }: Beat): number {
  return Math.max(4, atLeast, v.length / 14 + 0.8, (clipFor(v)?.[1] ?? 0) + 0.3)
}

function built(): TimedScene[] {
  return VT.escenas.length ? VT.escenas : VT.construir()
}

function timeScene(
  record: VideoScene & { bloque: string },
  inicio: number,
  n: number,
  total: number,
): TimedScene {
  let end = LEAD_IN
  const beats = record.beats.map((beat) => {
    const timed = { ...beat, s: end, d: beatDuration(beat) }
    end += timed.d
    return timed
  })
  const dur = end + TAIL
  const b = (beat: number, frac = 0) => {
    const { s, d } = beats[Math.min(beat, beats.length - 1)]!
    return vtClamp((s + frac * d) / dur)
  }
  const { ch, bloque, icono } = record
  const k = { b, beats: beats.length, n, total, ch, bloque, icono, dur, capitulos: VT.capitulos }
  return { ...record, inicio, dur, beats, k }
}
