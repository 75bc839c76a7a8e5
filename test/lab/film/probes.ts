// What the tests, the bench and the contact sheets ask of the film, inside the page.
import type { TypedSession } from '../../../src/video/kit/device/presses.ts'
import { unknownCommands } from '../../../src/video/kit/math/parse.ts'
import { LESSONS } from '../../../src/video/lessons/parts.ts'
import { REEL } from '../../../src/video/reel/list.ts'
import { type TimedScene, VT } from '../../../src/video/timeline.ts'

/** Every chapter by its file: `03-calculator/1-history`, `reel/1-opening`. */
export const CHAPTERS = [...LESSONS.keys(), ...REEL.keys()]

/** Builds the film that the chapter belongs to. */
export function choose(name: string): TimedScene {
  const list = REEL.has(name) ? 'reel' : 'tutorial'
  if (VT.lista !== list || !VT.escenas.length) {
    VT.lista = list
    VT.construir()
  }
  return VT.escenas[[...(REEL.has(name) ? REEL : LESSONS).keys()].indexOf(name)]!
}

const INSTANTS = Array.from({ length: 50 }, (_, i) => i / 49)
const screen = newContext(1280, 720)

export const probes = {
  chapters: () => CHAPTERS,

  /** What goes wrong when the chapter is drawn at fifty instants, forwards and then backwards. */
  faults(name: string): string[] {
    const scene = choose(name)
    const found = new Map<string, string>()
    let now = 0
    const report = (fault: string) =>
      found.has(fault) || found.set(fault, `${fault}, at ${instantName(scene, now)}`)
    const plain = newContext(320, 180)
    const ctx = watched(plain, report)
    const pixelsAt = (p: number) => {
      now = p
      plain.reset()
      plain.scale(0.25, 0.25)
      try {
        scene.draw(ctx, p, scene.k, p * scene.dur)
        if (plain.getTransform().a !== 0.25 || plain.globalAlpha !== 1) report('leaves the context changed')
      } catch (error) {
        report(`throws ${(error as Error).stack?.split('\n', 3).join('')}`)
      }
      for (const command of unknownCommands) report(`unknown command \\${command}`)
      unknownCommands.clear()
      const pixels = new Uint32Array(plain.getImageData(0, 0, 320, 180).data.buffer)
      return pixels.reduce((hash, pixel) => (Math.imul(hash, 31) + pixel) | 0, 0)
    }
    const forwards = INSTANTS.map(pixelsAt)
    for (const p of INSTANTS.toReversed())
      if (pixelsAt(p) !== forwards.pop()) report('other pixels on the way back')
    return [...found.values()]
  },

  /** Paints, to the last pixel, the frame of 1280 × 720 at that fraction of the chapter. */
  frame(name: string, p: number): void {
    const { inicio, dur } = choose(name)
    VT.dibujar(screen, inicio + 0.999 * p * dur, 1280, 720, { subtitulos: true })
    screen.getImageData(0, 0, 1, 1)
  },

  /** A PNG, in base 64, of the instants `[beat, fraction]`; without any, of two for every beat. */
  sheet(name: string, asked: number[][]): string {
    const { inicio, dur, beats, k } = choose(name)
    const instants = asked.length
      ? asked
      : beats.flatMap((_, beat) => [0.45, 0.92].map((frac) => [beat, frac]))
    const columns = instants.length > 2 ? 2 : 1
    const [w, h] = columns === 1 ? [1280, 720] : [960, 540]
    const sheet = newContext(columns * (w + 4), Math.ceil(instants.length / columns) * (h + 4))
    const frame = newContext(w, h)
    sheet.font = '20px monospace'
    sheet.fillStyle = '#ff0'
    for (const [i, [beat, frac]] of instants.entries()) {
      const [x, y] = [(i % columns) * (w + 4), Math.floor(i / columns) * (h + 4)]
      VT.dibujar(frame, inicio + k.b(beat!, frac) * dur, w, h, { subtitulos: true })
      sheet.drawImage(frame.canvas, x, y)
      sheet.fillText(`${beat}:${frac}`, x + 4, y + 18)
    }
    return sheet.canvas.toDataURL().split(',')[1]!
  },

  /** What the lessons type, for a test to try on the real apps. */
  typed: () =>
    Object.entries(files).flatMap(([path, { typed }]): [name: string, TypedSession][] =>
      typed ? [[path.replace(/^.*video\/(lessons\/)?|\.ts$/g, ''), typed]] : [],
    ),
}

const files = import.meta.glob<{ typed?: TypedSession }>(
  ['/src/video/{lessons/*,reel}/[1-9]-*.ts', '!**/*.test.ts'],
  { eager: true },
)

function newContext(width: number, height: number): CanvasRenderingContext2D {
  return Object.assign(document.createElement('canvas'), { width, height }).getContext('2d', {
    willReadFrequently: true,
  })!
}

function instantName({ beats, dur }: TimedScene, p: number): string {
  const beat = Math.max(
    0,
    beats.findLastIndex(({ s }) => s <= p * dur),
  )
  return `${beat}:${((p * dur - beats[beat]!.s) / beats[beat]!.d).toFixed(2)}`
}

/** A context that tells of the numbers and texts that a canvas would swallow in silence. */
function watched(ctx: CanvasRenderingContext2D, report: (fault: string) => void): CanvasRenderingContext2D {
  const check = (name: string | symbol, value: unknown) => {
    const isBad =
      typeof value === 'number'
        ? !Number.isFinite(value)
        : typeof value === 'string' && /NaN|undefined|Infinity/.test(value)
    if (isBad) report(`${String(name)} gets ${value}`)
  }
  return new Proxy(ctx, {
    get(_, name) {
      const member = Reflect.get(ctx, name)
      if (typeof member !== 'function') return member
      return (...values: unknown[]) => {
        for (const value of values) check(name, value)
        return member.apply(ctx, values)
      }
    },
    set(_, name, value) {
      check(name, value ?? 'undefined')
      return Reflect.set(ctx, name, value)
    },
  })
}
