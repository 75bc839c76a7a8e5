/*
 * Chooses the buttons that go with a field, from the kind of its descriptor first and then from
 * its flags or role. Entries used by several roles are constants, so a change to one shows in
 * every list that holds it. The order within a list is the order in which the buttons are shown.
 */
import type { FieldRole } from '../../program/blocks.ts'
import type { MathDescriptor, TextDescriptor } from './descriptors.ts'

/** Writes a sign that the keypad lacks or hides. Without LaTeX it switches between formula and text. */
export type PaletteButton = readonly [label: string, latex: string | null, title: string]

export function paletteOf(field: MathDescriptor | TextDescriptor): PaletteButton[] {
  if (field.kind === 'text') return field.holdsValue ? SIGNS : []
  // `short` wins over the role: a short field whose `que` is `valor` gets the four buttons of
  // SHORT, not the seven of VALUES.
  return field.short ? SHORT : PALETTES[field.que]
}

/** Of a value that is written as plain text. */
const SIGNS: PaletteButton[] = [
  ['"', '"', 'Comillas de un texto: "Ana" (también S⇔D)'],
  ['{', '{', 'Abre un conjunto'],
  ['}', '}', 'Cierra un conjunto'],
]

const TEXT: PaletteButton = ['"abc"', null, 'Empieza o termina un texto (también con la tecla ")']
/**
 * The field editor looks up this exact LaTeX, and that of SET, to write plain brackets inside a
 * text. If the string changes only here, the button switches back to formula there instead.
 */
const INDEX: PaletteButton = ['v[i]', '\\left[#?\\right]', 'Un vector, o un elemento suyo']
const SET: PaletteButton = ['{ }', '\\left\\lbrace#?\\right\\rbrace', 'Un conjunto: {1, 3, 5}']
const MOD: PaletteButton = ['mod', '\\bmod', 'Resto de la división']
const FLOOR: PaletteButton = ['⌊x⌋', '\\left\\lfloor#?\\right\\rfloor', 'Parte entera, hacia abajo']
const RANGE: PaletteButton = ['a..b', '..', 'Un rango, con sus dos extremos: 1..10']
const UNION: PaletteButton = ['∪', '\\cup', 'Unión de conjuntos']
const COMPARISONS: PaletteButton[] = [
  ['>', '>', 'Mayor que'],
  ['≥', '\\ge', 'Mayor o igual que'],
  ['<', '<', 'Menor que'],
  ['≤', '\\le', 'Menor o igual que'],
  ['≠', '\\ne', 'Distinto de'],
]
const VALUES: PaletteButton[] = [
  TEXT,
  INDEX,
  MOD,
  FLOOR,
  SET,
  UNION,
  ['∩', '\\cap', 'Intersección de conjuntos'],
]

const SHORT: PaletteButton[] = [
  FLOOR,
  ['⌈x⌉', '\\left\\lceil#?\\right\\rceil', 'Parte entera, hacia arriba'],
  MOD,
  INDEX,
]
const PALETTES: Record<FieldRole, PaletteButton[]> = {
  linea: [
    [':=', ':=', 'Guardar en una variable (shift + var)'],
    ...VALUES,
    ['x₁', '_{#?}', 'Subíndice en un nombre'],
  ],
  valor: VALUES,
  cond: [
    ...COMPARISONS,
    ['∧ y', '\\land', 'Se cumplen las dos'],
    ['∨ o', '\\lor', 'Se cumple alguna de las dos'],
    ['¬ no', '\\lnot', 'No se cumple'],
    MOD,
    ['∈', '\\in', 'Pertenece al conjunto'],
    TEXT,
    INDEX,
    SET,
  ],
  en: [RANGE, INDEX, SET, TEXT, UNION],
  caso: [RANGE, ...COMPARISONS, TEXT, ['_', '\\_', 'Cualquier valor']],
}
