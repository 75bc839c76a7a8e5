/*
 * Holds the keys of the device as data: what each is called, what it gives plain and shifted, and
 * for some the letter under alpha. Small helpers build the strokes, so an entry names little more
 * than an action, or a LaTeX template with its plain text. The function keys are short rows that
 * are mapped to full definitions, and the digits have a helper of their own. Ids must stay unique
 * across the control, side, function and main keys, and each letter may stand on one key alone.
 */
import { ANS } from './going-on.ts'
import type { KeyAction, KeyDef, KeyStroke } from './model.ts'

/**
 * A stroke that types nothing. Spread beside a label it makes a shifted press, as in `{ label:
 * 'ajustes', ...acts('settings') }`; `keyEventFromDef` takes the label off again, so the event
 * carries the action without it.
 */
const acts = (action: KeyAction): KeyStroke => ({ action })
/**
 * One argument is enough where formula and plain text are alike: `types('x')` gives x for both.
 * Where the formula needs a command, leaving out the second would put that command into plain
 * text, hence `types('\\theta', 'theta')`.
 */
const types = (latex: string, ascii = latex): KeyStroke => ({ latex, ascii })
/** The name of a function with its brackets. */
const calls = (command: string, name: string) => types(`${command}\\left(#0\\right)`, `${name}(`)
/**
 * Shared by the ans key and the shifted (−) key. Their events differ in `id` and `shift`, so code
 * that is to treat both alike must go by `action`. It carries text besides the action, for places
 * that type it.
 */
const ans: KeyStroke = { action: 'ans', latex: ANS, ascii: 'ans', means: 'value' }

/** Left of the d-pad: two columns, row by row. */
export const CONTROL_KEYS: readonly KeyDef[] = [
  {
    id: 'home',
    label: '⌂',
    title: 'Biblioteca de apps',
    kind: 'sys',
    main: acts('home'),
    shift: { label: 'ajustes', ...acts('settings') },
  },
  {
    id: 'menu',
    label: 'menu',
    kind: 'sys',
    main: acts('menu'),
    shift: { label: 'catálogo', ...acts('catalog') },
  },
  { id: 'esc', label: 'esc', kind: 'sys', main: acts('esc'), shift: { label: 'deshacer', ...acts('undo') } },
  { id: 'tab', label: 'tab', kind: 'sys', main: acts('tab'), shift: { label: 'rehacer', ...acts('redo') } },
  { id: 'shift', label: 'shift', kind: 'mod', modifier: 'shift', main: {} },
  {
    id: 'alpha',
    label: 'alpha',
    kind: 'mod',
    modifier: 'alpha',
    main: {},
    shift: { label: 'teclado+', ...acts('superkb') },
  },
]

/** Right of the d-pad: two columns, row by row. */
export const SIDE_KEYS: readonly KeyDef[] = [
  {
    id: 'var',
    label: 'var',
    kind: 'sys',
    main: acts('var'),
    shift: { label: 'sto→', action: 'sto', latex: ':=' },
  },
  {
    id: 'del',
    label: '⌫',
    title: 'Borrar',
    kind: 'sys',
    main: acts('del'),
    shift: { label: 'borrar', ...acts('clear') },
  },
  { id: 'ans', label: 'ans', kind: 'sys', main: ans, shift: { label: 'copiar', ...acts('copy') } },
  {
    id: 'sd',
    label: 'S⇔D',
    title: 'Exacto ⇔ decimal',
    kind: 'sys',
    main: acts('toggle-sd'),
    shift: { label: 'pegar', ...acts('paste') },
  },
  { id: 'x', label: 'x', kind: 'fn', main: types('x'), shift: { label: 'y', ...types('y') } },
  {
    id: 'theta',
    label: 'θ',
    kind: 'fn',
    main: types('\\theta', 'theta'),
    shift: { label: 't', ...types('t') },
  },
]

/** The d-pad; the title is its button's accessible name. */
export const DPAD_KEYS: readonly { id: string; action: KeyAction; label: string; title: string }[] = [
  { id: 'up', action: 'up', label: '▲', title: 'Arriba' },
  { id: 'left', action: 'left', label: '◀', title: 'Izquierda' },
  { id: 'ok', action: 'enter', label: 'OK', title: 'Aceptar' },
  { id: 'right', action: 'right', label: '▶', title: 'Derecha' },
  { id: 'down', action: 'down', label: '▼', title: 'Abajo' },
]

/**
 * Four of the six places are plain strings, so swapping two of them, such as label and letter,
 * still compiles. Every row must have a letter and a shifted stroke. The row of `sin` becomes a
 * key of kind `fn` that types the sine, g under alpha and the arcsine under shift. A row has no
 * place for a title, so the mapping adds the two that are needed by id.
 */
type FunctionRow = [id: string, label: string, alpha: string, KeyStroke, shiftLabel: string, KeyStroke]

/** Three rows of six. */
export const FUNCTION_KEYS: readonly KeyDef[] = (
  [
    ['ddx', 'd/dx', 'a', calls('\\frac{d}{dx}', 'diff'), '∫', types('\\int #0\\,dx', 'integrate(')],
    [
      'int',
      '∫ₐᵇ',
      'b',
      types('\\int_{#?}^{#?}#0\\,dx', 'integrate('),
      'Σ',
      types('\\sum_{n=#?}^{#?}#0', 'sum('),
    ],
    ['lim', 'lim', 'c', types('\\lim_{x\\to#?}#0', 'limit('), 'nCr', types('\\binom{#?}{#?}', 'nCr(')],
    [
      'frac',
      '□/□',
      'd',
      { ...types('\\frac{#0}{#?}', '/'), means: 'fraction' },
      '|□|',
      types('\\left|#0\\right|', 'abs('),
    ],
    ['pow', 'x□', 'e', types('#@^{#?}', '^'), 'ⁿ√', types('\\sqrt[#?]{#0}', 'nthRoot(')],
    ['sqrt', '√', 'f', types('\\sqrt{#0}', 'sqrt('), '∛', types('\\sqrt[3]{#0}', 'cbrt(')],
    ['sin', 'sin', 'g', calls('\\sin', 'sin'), 'sin⁻¹', calls('\\arcsin', 'asin')],
    ['cos', 'cos', 'h', calls('\\cos', 'cos'), 'cos⁻¹', calls('\\arccos', 'acos')],
    ['tan', 'tan', 'i', calls('\\tan', 'tan'), 'tan⁻¹', calls('\\arctan', 'atan')],
    ['ln', 'ln', 'j', calls('\\ln', 'ln'), 'eˣ', types('e^{#0}', 'e^(')],
    ['log', 'log', 'k', calls('\\log', 'log10'), '10ˣ', { ...types('10^{#0}', '10^('), means: 'value' }],
    ['sq', 'x²', 'l', types('#@^{2}', '^2'), 'x⁻¹', types('#@^{-1}', '^(-1)')],
    ['lpar', '(', 'm', types('('), '[', types('[')],
    ['rpar', ')', 'n', types(')'), ']', types(']')],
    ['comma', ',', 'o', types(','), ';', types(';')],
    ['pi', 'π', 'p', types('\\pi', 'pi'), 'i', types('i')],
    ['e', 'e', 'q', types('e'), '∞', types('\\infty', 'oo')],
    ['eq', '=', 'r', types('='), '<', types('<')],
  ] satisfies FunctionRow[]
).map(([id, label, alpha, main, shiftLabel, shift]) => ({
  id,
  label,
  kind: 'fn',
  alpha,
  main,
  shift: { label: shiftLabel, ...shift },
  ...(id === 'frac' && { title: 'Fracción' }),
  ...(id === 'pow' && { title: 'Potencia' }),
}))

/**
 * The id is also the label and the typed text, so this suits just those keys whose sign is the
 * same in all three, the decimal point included. Letter and shifted stroke are left out when not
 * given: `digit('1')` has neither, so it types 1 under any modifier, and its event reports shift
 * and alpha as off.
 */
const digit = (id: string, alpha?: string, shift?: KeyDef['shift']): KeyDef => ({
  id,
  label: id,
  kind: 'num',
  main: types(id),
  ...(alpha && { alpha }),
  ...(shift && { shift }),
})

/** Four rows of five; enter covers the last two rows of the last column. */
export const MAIN_KEYS: readonly KeyDef[] = [
  digit('7', 's'),
  digit('8', 't'),
  digit('9', 'u'),
  {
    id: '/',
    label: '÷',
    kind: 'op',
    alpha: 'v',
    main: { ...types('\\div', '/'), means: 'operator' },
    shift: { label: 'mod', ...types('\\bmod', ' mod ') },
  },
  {
    id: 'ee',
    label: 'EE',
    title: '×10ⁿ',
    kind: 'op',
    main: { ...types('\\times10^{#?}', 'e'), means: 'ten' },
    shift: { label: 'ℯ', ...types('e') },
  },
  digit('4', 'w'),
  digit('5', 'x'),
  digit('6', 'y'),
  {
    id: '*',
    label: '×',
    kind: 'op',
    alpha: 'z',
    main: types('\\times', '*'),
    shift: { label: '·', ...types('\\cdot', '*') },
  },
  { id: 'fact', label: 'n!', kind: 'op', main: types('!'), shift: { label: '%', ...types('\\%', '%') } },
  digit('1'),
  digit('2'),
  digit('3'),
  {
    id: '-',
    label: '−',
    kind: 'op',
    main: { ...types('-'), means: 'operator' },
    shift: { label: '±', ...types('\\pm', '+-') },
  },
  {
    id: 'enter',
    label: 'enter',
    kind: 'enter',
    span: 2,
    main: acts('enter'),
    shift: { label: '≈', ...acts('toggle-sd') },
  },
  digit('0', undefined, { label: '␣', ...types('\\;', ' ') }),
  digit('.', undefined, { label: '∠', ...types('\\angle', '∠') }),
  {
    id: 'neg',
    label: '(−)',
    kind: 'num',
    main: { ...types('-'), means: 'sign' },
    shift: { label: 'ans', ...ans },
  },
  { id: '+', label: '+', kind: 'op', main: types('+') },
]

/** The basic keys that stand in for a hidden keypad. */
export const KEY_STRIP: readonly { id: KeyAction; label: string; title: string }[] = [
  { id: 'home', label: '⌂', title: 'Biblioteca de apps' },
  { id: 'menu', label: 'menu', title: 'Menú' },
  { id: 'esc', label: 'esc', title: 'Escape' },
  { id: 'tab', label: 'tab', title: 'Siguiente' },
  { id: 'left', label: '◀', title: 'Izquierda' },
  { id: 'up', label: '▲', title: 'Arriba' },
  { id: 'down', label: '▼', title: 'Abajo' },
  { id: 'right', label: '▶', title: 'Derecha' },
  { id: 'del', label: '⌫', title: 'Borrar' },
  { id: 'enter', label: 'enter', title: 'Aceptar' },
]
