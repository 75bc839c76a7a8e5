import { isField, selectOldValue } from '../writing/field.ts'

export type Child = Node | string | number | boolean | null | undefined
/** What the builders take: lists are flattened, absent and false entries left out. */
export type Children = Child | Child[]

type TagOf<S extends string> = S extends `${infer Tag}.${string}` ? (Tag extends '' ? 'div' : Tag) : S
type ElementOf<S extends string> =
  TagOf<S> extends keyof HTMLElementTagNameMap ? HTMLElementTagNameMap[TagOf<S>] : HTMLElement

/** `on…` functions become listeners; `style` (custom properties too) and `dataset` take records. */
export interface Attributes {
  style?: string | Record<string, string | number>
  dataset?: Record<string, string | number>
  [name: string]: unknown
}

/**
 * Builds an element from a tag name with class names (`button.btn.ghost`; `.card` is a `div`; `class` adds more), its
 * attributes and its children. Absent and false attributes and children are left out.
 */
export function ElementBuilder<S extends string>(
  selector: S,
  attributes: Attributes = {},
  ...children: Children[]
): ElementOf<S> {
  const [tag, ...classes] = selector.split('.')
  const element = document.createElement(tag || 'div')
  if (classes.length) element.classList.add(...classes)
  for (const [name, value] of Object.entries(attributes)) {
    if (value === null || value === undefined || value === false) continue
    if (name.startsWith('on') && typeof value === 'function') {
      element.addEventListener(name.slice(2), value as EventListener)
    } else if (name === 'dataset') {
      Object.assign(element.dataset, value)
    } else if (name === 'class') {
      element.className = `${element.className} ${value}`.trim()
    } else if (name === 'style' && typeof value === 'object') {
      for (const [property, text] of Object.entries(value)) setStyle(element, property, String(text))
    } else {
      element.setAttribute(name, value === true ? '' : String(value))
    }
  }
  for (const child of children.flat()) {
    if (child === null || child === undefined || child === false) continue
    element.append(child instanceof Node ? child : String(child))
  }
  return element as ElementOf<S>
}

export type SvgAttributes = Record<
  string,
  string | number | boolean | null | undefined | ((event: never) => void)
>

/** Builds an element of a drawing, by the rules of the element builder. */
export function svgElement<Tag extends keyof SVGElementTagNameMap>(
  tag: Tag,
  attributes: SvgAttributes = {},
  ...children: Children[]
): SVGElementTagNameMap[Tag] {
  const element = document.createElementNS('http://www.w3.org/2000/svg', tag)
  for (const [name, value] of Object.entries(attributes)) {
    if (value === null || value === undefined || value === false) continue
    if (typeof value === 'function') element.addEventListener(name.slice(2), value as EventListener)
    else element.setAttribute(name, String(value))
  }
  for (const child of children.flat()) {
    if (child === null || child === undefined || child === false) continue
    element.append(child instanceof Node ? child : String(child))
  }
  return element
}

/**
 * Hides an element and takes the focus from it at once. By itself the browser does that a moment later, and a formula
 * field that asks for the focus until then does not get it.
 */
export function hideElement(element: HTMLElement): void {
  const focused = document.activeElement
  if (focused instanceof HTMLElement && element.contains(focused)) focused.blur()
  element.hidden = true
}

/** The computed value of one of the theme's properties, such as `--plot-1`; empty when the theme lacks it. */
export function readCssVar(name: string): string {
  return getComputedStyle(document.documentElement).getPropertyValue(name).trim()
}

/** A property may be a custom one. */
export function setStyle(element: HTMLElement, property: string, text: string) {
  const dashed = property.startsWith('--')
    ? property
    : property.replace(/[A-Z]/g, (c) => `-${c.toLowerCase()}`)
  element.style.setProperty(dashed, text)
}

/**
 * Gives the focus to a control that the keys have gone to, and selects the old value of a field. Browsers show no ring
 * around what a tap on the keypad has given the focus to; `data-walked` gets one.
 */
export function focusWithRing(element: HTMLElement, options?: FocusOptions): void {
  element.focus(options)
  if (isField(element)) selectOldValue(element)
  else element.toggleAttribute('data-walked', true)
  element.addEventListener('blur', () => element.removeAttribute('data-walked'), { once: true })
}
