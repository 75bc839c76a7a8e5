import { HighlightStyle, syntaxHighlighting } from '@codemirror/language'
import { EditorView } from '@codemirror/view'
import { tags } from '@lezer/highlight'

const mix = (a: string, b: string, percent: number) =>
  `color-mix(in srgb, var(--${a}), var(--${b}) ${percent}%)`
const tint = (name: string, percent: number) => `color-mix(in srgb, transparent, var(--${name}) ${percent}%)`
const underline = (name: string) => ({
  backgroundImage: 'none',
  textDecoration: `underline wavy var(--${name})`,
  textDecorationSkipInk: 'none',
})

const syntax = HighlightStyle.define([
  { tag: tags.comment, color: 'var(--muted)', fontStyle: 'italic' },
  { tag: [tags.keyword, tags.bool, tags.null], color: 'var(--plot-4)', fontWeight: 'bold' },
  { tag: tags.string, color: 'var(--plot-3)' },
  { tag: [tags.escape, tags.number], color: 'var(--plot-5)' },
  { tag: [tags.typeName, tags.className], color: 'var(--plot-6)' },
  { tag: [tags.punctuation, tags.operator], color: mix('lcd-ink', 'lcd-bg', 25) },
  { tag: [tags.meta, tags.function(tags.definition(tags.variableName))], color: 'var(--plot-1)' },
])

const frame = EditorView.theme({
  '&': { height: '100%', color: 'var(--lcd-ink)', background: 'var(--lcd-bg)' },
  '&.cm-focused': { outline: 'none' },
  '.cm-scroller': {
    fontFamily: 'var(--f-mono, monospace)',
    lineHeight: '1.46',
    scrollbarColor: `${mix('lcd-bg', 'muted', 40)} transparent`,
  },
  '.cm-content': { padding: '6px 0' },
  '.cm-gutters': { color: mix('muted', 'lcd-bg', 30), background: 'var(--lcd-bg)', border: 'none' },
  '.cm-lineNumbers .cm-gutterElement': { minWidth: '3ch' },
  '.cm-activeLineGutter': { color: 'var(--accent)', background: 'none' },
  '.cm-activeLine': { background: tint('accent', 7) },
  '.cm-cursor': { borderLeft: '2px solid var(--accent)' },
  '.cm-selectionBackground': { background: mix('lcd-bg', 'accent', 16) },
  '&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground': {
    background: mix('lcd-bg', 'accent', 28),
  },
  '&.cm-focused .cm-matchingBracket': { background: tint('accent', 18), outline: '1px solid var(--accent)' },
  '.cm-foldPlaceholder': {
    color: 'var(--muted)',
    background: 'var(--surface-2)',
    borderColor: 'var(--line)',
  },
  '.cm-line.py-flow': { background: tint('accent', 14) },
  '.cm-line.py-failed': { background: tint('bad', 14) },
  '.cm-gutterElement.py-failed': { color: 'var(--bad)', fontWeight: 'bold' },
  '.cm-lintRange-error': underline('bad'),
  '.cm-lintRange-warning': underline('warn'),
  '.cm-diagnostic-error': { borderLeftColor: 'var(--bad)' },
  '.cm-diagnostic-warning': { borderLeftColor: 'var(--warn)' },
  '.cm-tooltip': {
    maxWidth: 'min(440px, 78vw)',
    color: 'var(--ink)',
    background: 'var(--surface)',
    border: '1px solid var(--line)',
    borderRadius: 'var(--radius-sm)',
    boxShadow: 'var(--shadow)',
  },
  '.cm-tooltip.cm-tooltip-autocomplete > ul': {
    minWidth: '180px',
    maxWidth: '100%',
    fontFamily: 'var(--f-mono)',
  },
  '.cm-tooltip.cm-tooltip-autocomplete > ul > li': { padding: '3px 6px 3px 2px' },
  '.cm-tooltip-autocomplete ul li[aria-selected]': {
    color: 'var(--ink)',
    background: mix('surface', 'accent', 16),
  },
  '.cm-completionMatchedText': { color: 'var(--accent)', fontWeight: 'bold', textDecoration: 'none' },
  '.cm-completionDetail': { color: 'var(--muted)', font: 'var(--fs-xs) var(--f-ui)' },
  '.cm-tooltip.cm-completionInfo': { padding: '0', overflow: 'hidden' },
  '.py-note': { maxHeight: '9em', padding: '4px 8px', overflow: 'auto', whiteSpace: 'pre-wrap' },
  '.py-note > *': { display: 'block', overflowWrap: 'anywhere' },
  '.py-note code': { fontFamily: 'var(--f-mono)' },
  '.py-note b': { color: 'var(--accent)' },
  '.py-note :is(i, small)': { color: 'var(--muted)' },
  '.py-signature': { maxHeight: '4.6em' },
})

/** Written in the theme's own properties, so that it follows every change of theme by itself. */
export const taveloTheme = [frame, syntaxHighlighting(syntax)]
