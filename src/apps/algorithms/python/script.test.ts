import { loadPyodide } from 'pyodide'
import { beforeAll, expect, test } from 'vitest'
import { Quantity } from '../../../domain/quantities/quantity.ts'
import { FiniteSet } from '../../../domain/sets/finite-set.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import arrays from '../../../python/program/tv_ndarray.py?raw'
import standIn from '../../../python/program/tv_numpy.py?raw'
import { type BuiltRecipe, buildRecipe } from '../assistant/building.ts'
import { RECIPES } from '../assistant/recipes.ts'
import { exampleToProgram, galleryExamples } from '../examples/gallery.ts'
import type { Value } from '../language/values.ts'
import type { Library } from '../run/analysis.ts'
import { runWithTests } from '../run/run.ts'
import { programFromPseudocode } from '../text/pseudocode.ts'
import { toPython } from './script.ts'

/** Runs a script in the embedded Python, with the stand-in for NumPy, and gives the last thing that it printed. */
let lastPrinted: (code: string) => unknown

beforeAll(async () => {
  const python = await loadPyodide()
  python.FS.writeFile('tv_ndarray.py', arrays)
  python.FS.writeFile('numpy.py', standIn)
  const run = python.runPython(`
import json
def last_printed(code):
    printed = [None]
    exec(code, {"print": lambda *values: printed.append(values[-1])})
    return json.dumps(printed[-1], default=sorted)
last_printed`)
  lastPrinted = (code) => JSON.parse(run(code))
}, 120_000)

function comparable(value: Value): unknown {
  if (value instanceof Quantity) return comparable(value.si)
  if (value instanceof FiniteSet) return value.values()
  if (Array.isArray(value)) return value.map(comparable)
  return typeof value === 'number' ? expect.closeTo(value, 10) : value
}

function expectSameValue(
  { prog, prueba }: BuiltRecipe,
  options: { angle?: AngleUnit; library?: Library } = {},
) {
  const outcome = runWithTests(prog, prueba, options)
  const { code } = toPython(prog, { prueba, ...options })
  expect(outcome).toMatchObject({ res: { error: null } })
  expect(lastPrinted(code), code).toEqual(comparable((outcome as { res: { valor: Value } }).res.valor))
}

const program = (codigo: string, params = '', nombre = 'p') =>
  programFromPseudocode({ nombre, params, codigo: codigo.replaceAll('; ', '\n') })

test.each(galleryExamples)('the example $id gives the same in Python', (example) =>
  expectSameValue(exampleToProgram(example)),
)

test.each(RECIPES)('the recipe $id gives the same in Python', (recipe) =>
  expectSameValue(buildRecipe(recipe) as BuiltRecipe),
)

test.each([
  'lambda := 2; range := 3; math := 4; para del desde 1 hasta range;   pon[del] := sqrt(math) * lambda; devolver pon',
  'función g(u);   u[1] := 9;   devolver u; v := [1, 2]; w := g(v); z := v; z[2] := 7; devolver [v, w, z]',
  'n := 1; función g();   n := n + 1;   para k desde 1 hasta 2;     n := n + k;   devolver n; r := g(); k := 0; devolver [r, n]',
  'v := [1, 2]; función g();   v[1] := 5;   devolver v; devolver [g(), v]',
  'a := 1; función g(x, n = a);   devolver x + n; a := 5; devolver [g(1), g(1, n = 2)]',
  'devolver [10:-1:7, 0:0.5:1.5]',
  'm := [[1, 2], [3, 4]]; devolver [m[1:2, 1], m[2, 1:2], m[end, end:-1:1]]',
  'v := [5, 6, 7, 8]; n := 4; devolver [v[n/2], v[n - 1 - 1], v[-(-n)], (n/2)!]',
  'x := 2; devolver "{ {x, 1} ∪ {3} } {{x}} {x ≠ 1 ? x : 0} \\n"',
  'n := 0; repetir;   n := n + 1;   si n = 1;     continuar; hasta que n > 5 or n = 3; devolver n',
  'según 2 + 3;   caso 1, 2;     devolver 1;   caso _;     devolver 2;   caso 5;     devolver 3',
  'valor := 4; según valor + 1;   caso 1..valor, > 9;     devolver 1;   caso valor + 1;     devolver 2',
  'devolver [-2^2, (-2)^2, 2^-1, 2^3^2, 7 - (3 - 1), 8 / (4 / 2), 2 * (7 mod 4), -7 mod 3, -7 div 2, 1 / sec(1), 2^sign(-3), nthRoot(-8, 3)]',
  'devolver [6 km / 2 min, (2 km)^2, -20 °C, log(100), log(8, 2), re((1 + 2i)^2), acot(-2), sin(30°)]',
  'devolver [{1, 2} ∪ {3} ∩ {3, 4} ∖ {1}, {1..3} △ {2, 3, 4}]',
  'devolver [¬({1} ⊆ {2}), {1} ⊈ {1}, (1 < 2) = (2 < 3), 1 ⊻ 1, "Árbol" = "arbol"]',
  'v := [1, 2]; S := 0; para cada x en v;   v[2] := 9;   S := S + x; devolver S',
  'v := [1, 2]; w := [3, 5]; devolver [v + w, 2v - w / 2, -v, v + 1, v .* w, w mod 2, w div 2, floor(w / 2)]',
  'A := [[1, 2], [3, 4]]; v := [5, 7]; devolver [A * v, v * A, A^3 * v, (A * A - 2A) * v, size(A)]',
  'función g(u, z);   devolver u + z; f(t) := 2t; devolver 3 * g(f([1, 2]), [3, 4])',
  'función g(n);   devolver n!; devolver g(6 / 2)',
  'devolver [round(2.5), round(-0.5), round(1.005, 2), 0.5!, max([1, 2], [3, 0]), gcd([4, 6])]',
  'A := [[1, 2], [3, 4]]; devolver [det(A), |A|, trace(A), rank(A), rank([1, 2]), rank([[0.1, 0.2, 0.3], [0.4, 0.5, 0.6], [0.7, 0.8, 0.9]])]',
  'A := [[1, 2], [3, 4]]; devolver inv(A) + A^-2 - 3 * identity(2) + A / A',
  'D := 1 - 5; z := (1 + sqrt(D)) / 2; devolver [re(z), im(z), im(sqrt(-4)), re(exp(sqrt(-4))), sqrt(-D)]',
  'devolver cross([1, 2, 3], [4, 5, 7])',
  'v := ["Á", 2]; c := "á"; devolver [c ∈ {"A", "e"}, "X" ∉ {"a", "x"}, c ∈ {c, "b"}, 7%4, "e" ∈ ["é"]]',
  'x := 5; devolver [x>3 y x<20, no x>3 o x = 5, ¬x > 3]',
  'devolver 3 ∈ [[1, 2], [3, 4]]',
  'v := [3, 1]; x := v[2]; v[2] := v[1]; v[1] := x; k := 2; si v[k] > 9;   v[k+1] := 0; mientras k < 4;   v[k] := 7;   k := k + 1; v[k] := 8; devolver v',
])('%s gives the same in Python', (code) => expectSameValue({ prog: program(code), prueba: {} }))

test.each<AngleUnit>(['deg', 'grad'])('angles in %s', (angle) => {
  expectSameValue(
    { prog: program('devolver [sin(50), cos(60°), atan2(1, 2), arg(1 + i), asec(2)]'), prueba: {} },
    { angle },
  )
})

test('the saved programs that it uses come first, each once', () => {
  const library = {
    doble: program('devolver 2x', 'x', 'doble'),
    seis: program('doble(3)', '', 'seis'),
    otro: program('1', '', 'otro'),
  }
  const prog = program('devolver seis + doble(x = n) + paso', 'n, **mas')
  expectSameValue({ prog, prueba: { n: '1', mas: 'paso = 4' } }, { library })
  expect(toPython(prog, { library }).code.match(/(?<=^def )\w+|# print.*/gm)).toEqual([
    'doble',
    'seis',
    'p',
    '# print(p(…))  ← escribe un valor para «n» en «probar»',
  ])
})

test.each(['floor(0.3 / 0.1)', '0.1 + 0.2 = 0.3'])('%s differs in Python, and a note says so', (code) => {
  expect(toPython(program(`devolver ${code}`)).notes).toHaveLength(1)
})

test.each([
  ['k := 2; devolver floor(sqrt(k))', 'math.floor(math.sqrt(k))'],
  ['v := [2, 1]; x := v[1]; v[1] := v[2]; v[2] := x', 'v[0] = v[1]'],
  ['v := [2, 1]; si 1 ∈ v;   devolver "sí" = "si"', '"si" == "si"'],
])('%s needs no helper', (codigo, expected) => {
  const { code } = toPython(program(codigo))
  expect(code).toContain(expected)
  expect(code.match(/^def /gm)).toHaveLength(1)
})

test('a program full of mistakes still gives a script that Python reads, with its notes', () => {
  const prog = {
    ...program('romper; según 1;   caso; si;   # nada; x := 1 +; 2x := 1', '', 'dos palabras'),
    doc: 'dice "hola"',
  }
  const { code, notes } = toPython(prog)
  expect(lastPrinted(code)).toBeNull()
  expect(notes.map((note) => note.slice(0, 20))).toEqual([
    'El programa tiene er',
    'Caso «»: Este caso e',
    'No se entiende «» (F',
    'No se entiende «1 +»',
    'No se sabe guardar e',
    'La calculadora devue',
  ])
})
