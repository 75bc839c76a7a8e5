/** What the tabs are made of, apart from their results. */

import type { Point } from '../../../domain/geometry/points.ts'
import { pointText, readNumbers } from '../../../domain/geometry/read-numbers.ts'
import { type TgApi, tgRunButton, tgTextField } from '../../../kit/frames/tool-frame.ts'
import { createToolPlane, type PlaneStyle, type ToolPlaneOptions } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type ConicsState, FARTHEST } from '../state.ts'

export type ConicsApi = TgApi<ConicsState>

export const crumb = (heading: string) => h('p.tg-crumb', {}, `Cónicas › ${heading}`)

export function createConicPlane<Handle>(
  api: ConicsApi,
  style: PlaneStyle,
  options: ToolPlaneOptions<Handle>,
) {
  const plane = createToolPlane({ style, onStyle: api.persist, pageScroll: true, ...options })
  plane.el.classList.add('tg-tall')
  return plane
}

/** The nearest point of a grid with so many lines to the unit. */
export function snap(x: number, y: number, perUnit = 20): [number, number] {
  const near = (value: number) =>
    Math.max(-FARTHEST, Math.min(FARTHEST, Math.round(value * perUnit) / perUnit)) + 0
  return [near(x), near(y)]
}

/** Null when the text is no point, or one beyond reach. */
function readPoint(text: string): [number, number] | null {
  const point = readNumbers(text, 2) as [number, number] | null
  return point && isInReach(point) ? point : null
}

export const isInReach = (point: Point) => point.every((value) => Math.abs(value) <= FARTHEST)

/** The coordinates of a point. */
export function pointField(name: string, point: Point, onChange: (point: [number, number]) => void) {
  return tgTextField(
    `${name} =`,
    pointText(point),
    (text) => {
      const read = readPoint(text)
      return read ? onChange(read) : false
    },
    { w: '92px', holds: 'points', title: name },
  )
}

/** A clock with its button. At each frame `advance` gets the fraction of a lap that has gone by. */
export function createAnimation(
  lapMs: number,
  advance: (laps: number) => void,
  { title = 'Animar (enter)', onStop = () => {} } = {},
) {
  let frame = 0
  let last: number | undefined
  const button = tgRunButton('Animar', toggle, title)
  function tick(now: number) {
    frame = requestAnimationFrame(tick)
    advance((now - (last ?? now)) / lapMs)
    last = now
  }
  function stop() {
    if (!frame) return
    cancelAnimationFrame(frame)
    frame = 0
    button.set(false)
    onStop()
  }
  function toggle() {
    if (frame) return stop()
    last = undefined
    frame = requestAnimationFrame(tick)
    button.set(true)
  }
  return { button, toggle, stop }
}
