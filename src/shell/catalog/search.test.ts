/*
 * Checks the catalog's logic without any page: ranking, order by topic, what an app is offered,
 * which name an unfinished formula points to, and where a choice goes. The cases share a small
 * list of entries whose order is part of the tests, since a stable sort keeps ties as they stand.
 */
import { expect, test } from 'vitest'
import { contextName, latexToPlain } from './context.ts'
import { insertionPlan } from './insertion.ts'
import { findEntry, offeredIn, searchCatalog } from './search.ts'
import type { CatalogEntry } from './sources.ts'

/**
 * Makes a calculator function unless `more` says otherwise; it is spread last and so wins over the
 * defaults. The app is part of the id, which keeps the two `abs` apart.
 */
const entry = (name: string, more: Partial<CatalogEntry> = {}): CatalogEntry => ({
  id: `${more.app ?? 'calculator'}:${name}`,
  name,
  kind: 'funcion',
  app: 'calculator',
  category: 'aritmetica',
  sub: 'basica',
  area: 'Operaciones',
  signature: `${name}(x)`,
  description: '',
  example: `${name}(1)`,
  ...more,
})

/**
 * Worse matches stand before better ones, `sinh` before `sin` and `median` before `mean`, so that
 * a search that did not rank would fail.
 */
const entries = [
  entry('Gráficas', { kind: 'app', app: 'graph2d', category: 'apps', sub: 'graficas' }),
  entry('sinh', { category: 'trigonometria', sub: 'funciones', description: 'Seno hiperbólico' }),
  entry('sin', { category: 'trigonometria', sub: 'funciones', aliases: ['sen', 'seno'] }),
  entry('integrate', {
    app: 'cas',
    kind: 'comando',
    category: 'calculo',
    sub: 'integrales',
    aliases: ['integrar'],
  }),
  entry('Tangentes de Newton', { kind: 'herramienta', aliases: ['raíz'] }),
  entry('sqrt', { aliases: ['raíz cuadrada'] }),
  entry('median'),
  entry('mean', { aliases: ['media'] }),
  entry('abs'),
  entry('abs', { app: 'cas', kind: 'comando', category: 'algebra', sub: 'expresiones' }),
]

/**
 * Its example differs from its name, so that inserting and trying it give different texts.
 */
const pi = entry('pi', { kind: 'constante', example: '2*pi' })

// The scores behind some rows: for "media", the alias of `mean` gives 90 and the beginning of
// `median` 80 - 1 = 79. For "raiz", the tool's exact alias counts 0.6 * 90 = 54, just under the 55
// of `sqrt`, whose alias only begins with it. "cuadrado" finds nothing until its ending is cut;
// then "cuadrad" is in "raíz cuadrada". One word without a match, such as "zzz", rules an entry
// out.
test.each([
  ['sin', {}, ['sin', 'sinh']],
  ['SENO', {}, ['sin', 'sinh']],
  ['seno hiperbolico', {}, ['sinh']],
  ['media', {}, ['mean', 'median']],
  ['raiz', {}, ['sqrt', 'Tangentes de Newton']],
  ['graficas', {}, ['Gráficas']],
  ['integrar zzz', {}, []],
  ['la integral de Newton', {}, []],
  ['tangente a Newton', {}, ['Tangentes de Newton']],
  ['cuadrado', {}, ['sqrt']],
  ['', { category: 'apps' }, ['Gráficas']],
])('search for "%s" %o', (query, options, names) => {
  expect(searchCatalog(entries, query, options).map(({ name }) => name)).toEqual(names)
})

test('without a query, entries follow the taxonomy and apps come last', () => {
  const categories = searchCatalog(entries, '').map(({ category }) => category)
  // A Set keeps the order of first appearance, so this compares where each category begins.
  expect([...new Set(categories)]).toEqual(['aritmetica', 'algebra', 'trigonometria', 'calculo', 'apps'])
})

test('the open app wins a tie', () => {
  // Both names score 100, and the open app adds 5. Without that, the calculator's entry would win
  // by standing earlier in the list.
  expect(searchCatalog(entries, 'abs', { app: 'cas' })[0]?.app).toBe('cas')
  expect(findEntry(entries, 'abs', 'cas')?.app).toBe('cas')
  expect(findEntry(entries, 'abs', 'graph2d')?.app).toBe('calculator')
  expect(findEntry(entries, 'seno')?.name).toBe('sin')
  // Apps are left out of this lookup, since their names are not typed in formulas.
  expect(findEntry(entries, 'Gráficas')).toBeNull()
})

test('an app with a language of its own offers its functions, and nobody else does', () => {
  const own = entry('PROMEDIO', { app: 'sheet', isOwn: true, aliases: ['MEDIA'], example: undefined })
  const all = [...entries, own]
  const names = (app: string) => offeredIn(all, app).map(({ name }) => name)
  // The `abs` here is the command of `cas`. The calculator's functions are all gone, while
  // commands, tools and apps stay.
  expect(names('sheet')).toEqual(['Gráficas', 'integrate', 'Tangentes de Newton', 'abs', 'PROMEDIO'])
  expect(names('cas')).not.toContain('PROMEDIO')
  expect(insertionPlan(own, 'sheet')).toMatchObject({ via: 'field', text: 'PROMEDIO(' })
  // Found by the last attempt, which compares the name in capitals and only with an app's own
  // functions.
  expect(findEntry(all, 'promedio', 'sheet')).toBe(own)
  expect(contextName('=SUMA(A1)+contar.si(A1:A3;')).toBe('contar.si')
})

test('an app offers the functions that it names, and constants where it takes more than whole numbers', () => {
  const names = (functions: string) => {
    const app = entry('Números', { kind: 'app', app: 'numtheory', functions })
    return offeredIn([app, entry('abs'), entry('mod'), pi], 'numtheory').map(({ name }) => name)
  }
  expect(names('mod nCr')).toEqual(['Números', 'mod'])
  // `sqrt` is no entry of this list; naming it only lets the constant in.
  expect(names('sqrt mod')).toEqual(['Números', 'mod', 'pi'])
  expect(names('')).toEqual(['Números'])
  expect(names('all')).toEqual(['Números', 'abs', 'mod', 'pi'])
})

// The innermost call still open counts: in the third row the inner bracket is closed, which leaves
// `ln`. Once the call itself is closed there is nothing to explain.
test.each([
  ['\\sin\\left(x', 'sin'],
  ['x\\sin\\left(x+\\frac{1', 'frac'],
  ['\\ln\\left(\\left(x+1\\right)', 'ln'],
  ['\\operatorname{lcm}\\left(4,', 'lcm'],
  ['\\sin\\left(x\\right)', null],
  ['2+\\sqrt{x', 'sqrt'],
  ['3\\cdot\\pi', 'pi'],
  ['', null],
])('the formula %s explains %s', (latex, name) => {
  expect(contextName(latexToPlain(latex))).toBe(name)
})

const template = entry('abs', { latex: '\\left|#0\\right|' })
const command = entry('integrate', { app: 'cas', kind: 'comando', example: 'integrate(x, x)' })

// The optional fifth value is the text already written. It makes the command with a template go
// into the field even in `cas`, where it would otherwise be sent as an event.
test.each([
  [pi, null, 'insert', { via: 'event', event: 'calc:insert', payload: { text: 'pi' }, open: 'calculator' }],
  [pi, 'calculator', 'example', { via: 'event', payload: { text: '2*pi' } }],
  [template, 'graph2d', 'insert', { via: 'field', latex: '\\left|#0\\right|', event: 'calc:insert' }],
  [template, 'graph2d', 'example', { via: 'field', text: 'abs(1)' }],
  [
    command,
    'graph2d',
    'insert',
    { via: 'event', event: 'cas:input', payload: { expr: 'integrate(x, x)', insert: true } },
  ],
  [
    entry('derivar', { app: 'cas', kind: 'comando', example: 'diff(x^2, x)' }),
    'taylor',
    'insert',
    { via: 'field', text: 'diff(', event: 'cas:input' },
  ],
  [
    { ...command, latex: '\\operatorname{integrar}\\left(#0\\right)' },
    'cas',
    'insert',
    { via: 'field', latex: '\\operatorname{integrar}\\left(#0\\right)' },
    'x+1' as string,
  ],
  [command, null, 'example', { via: 'event', payload: { expr: 'integrate(x, x)' }, open: 'cas' }],
  [entries[0]!, null, 'insert', { via: 'open', open: 'graph2d' }],
] as const)('%o chosen over %s to %s', (chosen, app, mode, plan, selected = '') => {
  // Compares only the properties that a row names, so a plan may hold more than is listed.
  expect(insertionPlan(chosen, app, mode, selected)).toMatchObject(plan)
})
