import type { ComplexNumber } from '../../../engines/complex/number.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { drawArrow, type PlaneWidget } from '../../../kit/complex/plane.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { markFault, tgTextField } from '../../../kit/frames/tool-frame.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { toast } from '../../../shell/ui/toast.ts'
import { enterField } from '../../../shell/writing/field.ts'
import { MAX_TEXT } from '../state.ts'

export const ZOOM_STEP = 1.5

/** A plane, and a panel beside or below it. */
export const planeAndPanel = (plane: PlaneWidget, ...panel: Children[]) =>
  h('.cx-split', {}, plane.el, h('.cx-side.is-tall', {}, ...panel))

/**
 * The key handler of a tab with a plane: + and − zoom, and `act` tells whether it has a use for any other key. While a
 * control is in use, the keys are left to the frame.
 */
export const planeKeys = (tab: HTMLElement, plane: PlaneWidget, act: (action: string) => boolean) =>
  function handleKey({ id, action, ascii }: KeyEvent): boolean {
    if (tab.querySelector(':is(input, select, [data-walked]):focus')) return false
    if (action === 'zoom-in' || ascii === '+') plane.zoom(ZOOM_STEP)
    else if (action === 'zoom-out' || (ascii === '-' && id !== 'neg')) plane.zoom(1 / ZOOM_STEP)
    else if (!action || !act(action)) return false
    if (action !== 'enter') plane.el.scrollIntoView({ block: 'nearest' })
    return true
  }

/** A labelled text field no longer than what is saved. */
export function textField(...options: Parameters<typeof tgTextField>) {
  const el = tgTextField(...options)
  const input = el.querySelector('input')!
  input.maxLength = MAX_TEXT
  return Object.assign(el, { input })
}

/** A field for a whole number n, which it holds within its bounds. */
export function wholeField(
  label: string,
  title: string,
  value: number,
  [min, max]: [number, number],
  onChange: (value: number) => void,
) {
  function read(text: string) {
    const typed = readNumber(text)
    if (!Number.isInteger(typed)) return false
    const whole = Math.min(max, Math.max(min, typed!))
    if (whole !== typed)
      toast(`n va de ${writeNumber(min).text} a ${max}: cuenta como ${writeNumber(whole).text}.`)
    field.set(String(whole))
    onChange(whole)
  }
  const field = textField(label, value, read, { title, w: '4em' })
  return field
}

/** What is typed next replaces the text. */
export function startTyping(input?: HTMLInputElement | null): void {
  if (input) enterField(input)
}

/** Tells of an error in what was typed, and marks its field. */
export function complain(ctx: AppContext, error: unknown, field?: Element): void {
  if (field) markFault(field)
  ctx.toast((error as Error).message, 'error')
}

/** An arrow from the origin to z. Gives the place of its tip. */
export function drawNumber(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  z: ComplexNumber,
  style: Parameters<typeof drawArrow>[5],
): [x: number, y: number] {
  const tip: [number, number] = [vp.toScreenX(z.re), vp.toScreenY(z.im)]
  drawArrow(ctx, vp.toScreenX(0), vp.toScreenY(0), ...tip, style)
  return tip
}

export const pointOf = ({ re, im }: ComplexNumber) => [re, im] as const
