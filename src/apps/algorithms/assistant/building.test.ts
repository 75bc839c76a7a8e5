/*
 * Builds recipes from their ids and a few changed answers, runs the programs that come out, and
 * compares a single sentence: the result of the trial run or the error that stopped the build. The
 * last test joins one program to another before running it.
 */
import { expect, test } from 'vitest'
import { programFromPseudocode } from '../text/pseudocode.ts'
import { appendRecipe, type BuiltRecipe, buildRecipe, tryRecipe } from './building.ts'
import { RECIPES } from './recipes.ts'

const build = (id: string, values = {}) => buildRecipe(RECIPES.find((recipe) => recipe.id === id)!, values)
/**
 * A build that fails and a trial run both end as one string, so a row can expect either. The
 * 10,000 ms replaces the default of 50, so that a slow machine does not spoil a result.
 */
const said = (built: ReturnType<typeof build>) =>
  'error' in built ? built.error : tryRecipe(built, 10_000).text

test('every recipe works as its form starts', () => {
  expect(RECIPES.map(({ id }) => said(build(id)))).toEqual([
    'areaTriangulo(6, 4) = 12',
    'trozos(1.5) = 2.25',
    'diasDelMes(9) = 30',
    'suma(100) = 1.63498390018',
    'producto(5) = 945',
    'valores() = 3 · muestra 7 renglones',
    'cuenta(100) = 47',
    'primero(1000000) = 20',
    'extremo([7, 2, 9, 4]) = 9',
    'termino(10) = 1023',
    'cuantosPasos(6) = 8',
    'ahorro(1000, 3) = 1331 · muestra 3 renglones',
    'cero(1, 2) = 1.41421356237',
  ])
})

// Fields that a row does not name keep their examples. «b = h» is a comparison because b is among
// the data: 6 = 4 is false. «1,5, 4» is two values, 1.5 and 4, while «1, 5, 4» is three for two
// parameters.
test.each([
  ['segun', { casos: '1 → "uno"\n\n9: "a: b"' }, 'diasDelMes(9) = a: b'],
  ['segun', { casos: '1 → 1\n\n3 tres' }, 'El renglón 2 («3 tres») necesita la flecha: valor → resultado.'],
  ['segun', { dato: ' ' }, 'Falta «lo que se mira».'],
  ['formula', { nombre: ' ' }, 'programa(6, 4) = 12'],
  ['segun', { prueba: '' }, 'Escribe en «Pruébala con» un valor para «mes».'],
  ['suma', { termino: 'S k', datos: 'n, S', prueba: '3, 2' }, 'suma(3, 2) = 12'],
  ['suma', { termino: 'k', hasta: '4' }, 'suma() = 10'],
  ['formula', { datos: 'I, R', formula: 'V = I·R' }, 'areaTriangulo(6, 4) = 24'],
  ['formula', { datos: 'P1, V1', formula: 'P₂ = P₁·V₁/2' }, 'areaTriangulo(6, 4) = 12'],
  ['formula', { formula: 'b = h' }, 'areaTriangulo(6, 4) = falso'],
  ['formula', { prueba: '1,5, 4' }, 'areaTriangulo(1,5, 4) = 3'],
  ['formula', { prueba: '1, 5, 4' }, 'En «Pruébala con» sobran valores: los datos son b, h.'],
])('%s with %o', (id, values, expected) => {
  expect(said(build(id, values))).toBe(expected)
})

test('appended blocks bring the parameters that they read', () => {
  // Its parameter has a default and «mes» has none, so «mes» must go in before it; its test value
  // 9 comes along and picks the case that gives 30.
  const target = {
    prog: programFromPseudocode({ nombre: 'p', params: 'x = 1', codigo: 'y := x' }),
    prueba: {},
  }
  appendRecipe(target, build('segun') as BuiltRecipe)
  expect(said(target)).toBe('p(9) = 30')
})
