import { createToolPlane, drawPath, type ToolPlane } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { createLegend } from './readouts.ts'
import { type Tone, toneColor } from './tones.ts'

export interface StripChartOptions {
  /** For screen readers: "Posición frente al tiempo". */
  label: string
  /** A name carries its unit: "x(t) (m)". */
  series: readonly { name: string; tone: Tone }[]
  /** The seconds that are seen at once. */
  span?: number
}

/** Quantities against the time of a simulation, scrolling as it runs. */
export interface StripChart extends Pick<ToolPlane, 'el' | 'handleKey' | 'destroy'> {
  /** One value for each series. A series without a finite value is left out, and so is its name. */
  push(t: number, values: readonly number[]): void
  clear(): void
}

export function createStripChart({ label, series, span = 12 }: StripChartOptions): StripChart {
  const lines = series.map((): [t: number, value: number][] => [])
  let now = 0
  let isInSight = false

  const plane = createToolPlane({
    label,
    equal: false,
    coma: true,
    fewTools: true,
    margin: 0.06,
    pageScroll: true,
    letters: ['t', ''],
    bounds() {
      let [low, high] = [Infinity, -Infinity]
      for (const line of lines) {
        for (const [, value] of line) {
          low = Math.min(low, value)
          high = Math.max(high, value)
        }
      }
      if (low > high) [low, high] = [-1, 1]
      // A constant that differs in its last digits is a constant.
      const pad = high - low > 1e-9 * Math.abs(high) ? 0.12 * (high - low) : 1
      return [Math.max(0, now - span), Math.max(span, now) + 0.05 * span, low - pad, high + pad]
    },
    draw(ctx, vp, colors, { width }) {
      for (const [at, { tone }] of series.entries()) {
        drawPath(ctx, vp, lines[at]!, { stroke: toneColor(colors, tone), width })
      }
    },
  })
  plane.el.classList.add('ph-graph')
  const legend = createLegend(series)

  // Most charts are scrolled out of sight while the scene is watched: those are not drawn.
  const observer = new IntersectionObserver((entries) => {
    isInSight = entries.at(-1)!.isIntersecting
    if (isInSight) plane.fit()
  })
  observer.observe(plane.el)

  return {
    el: h('.ph-graphbox', {}, plane.el, legend),
    push(t, values) {
      now = t
      for (const [at, line] of lines.entries()) {
        if (Number.isFinite(values[at])) line.push([t, values[at]!])
        while (line[0] && line[0][0] < t - 1.5 * span) line.shift()
        legend.children[at]!.toggleAttribute('hidden', !line.length)
      }
      if (isInSight) plane.fit()
    },
    clear() {
      now = 0
      for (const line of lines) line.length = 0
      if (isInSight) plane.fit()
    },
    handleKey: plane.handleKey,
    destroy() {
      observer.disconnect()
      plane.destroy()
    },
  }
}
