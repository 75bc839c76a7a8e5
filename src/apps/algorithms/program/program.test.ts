import { expect, test } from 'vitest'
import { runWithTests } from '../run/run.ts'
import { printPseudocode, programFromPseudocode } from '../text/pseudocode.ts'
import { renameFunction } from '../text/rename-calls.ts'
import { type AlgorithmBlock, copyBlocks, findBlock, walkBlocks } from './blocks.ts'
import { ProgramLibrary } from './library.ts'
import { normalizeProgram } from './normalize.ts'
import { programNames, readParameters } from './program.ts'

function idsOf(list: AlgorithmBlock[]) {
  const ids: string[] = []
  walkBlocks(list, ({ id }) => ids.push(id))
  return ids
}

function open(stored?: unknown) {
  // `load` keeps giving the value passed in, while saves go to `disk.stored`. To read back what
  // was saved, a test has to call `open(disk.stored)` again.
  const disk = { stored }
  const save = (value: unknown) => {
    // The trip through JSON makes a separate copy, so later changes to the live programs cannot
    // show up in what was saved.
    disk.stored = JSON.parse(JSON.stringify(value))
  }
  return { disk, programs: new ProgramLibrary({ load: () => stored, save }) }
}

test.each([
  [
    { t: 'veces', txt: ' ' },
    { txt: '3', cuerpo: [] },
  ],
  [
    { t: 'para', paso: '', hasta: 'n' },
    { var: 'k', desde: { txt: '1' }, hasta: { txt: 'n', tex: 'n' }, paso: null },
  ],
  [
    { t: 'si', ramas: [3], sino: 'x' },
    { ramas: [{ txt: '', cuerpo: [] }], sino: null },
  ],
  [
    { t: 'goto', txt: 'fin' },
    { t: 'nota', texto: 'Bloque desconocido «goto» fin' },
  ],
  [
    { t: 'funcion', params: 'x, v = [1, 2],', tipo: 'Lógico' },
    { params: ['x', 'v = [1, 2]'], tipo: 'logico' },
  ],
])('a damaged block is mended: %j', (block, mended) => {
  // The `null` and the empty array must vanish: `toMatchObject` compares array lengths too, so one
  // block has to be left.
  expect(normalizeProgram([null, [], block]).cuerpo).toMatchObject([mended])
})

test('ids end up distinct and fit for keys, and a block inside itself is dropped', () => {
  const loop = { t: 'mientras', id: 'a', cuerpo: [] as unknown[] }
  loop.cuerpo.push({ t: 'si', id: 'a', ramas: [{ id: 'x:1', cuerpo: [loop] }] })
  const ids = idsOf(normalizeProgram([loop]).cuerpo)
  // The outer loop keeps `a`. The `si` repeats that id and the arm's `x:1` has a colon, so both
  // get new ones. The loop inside itself adds no fourth id.
  expect(ids).toEqual(['a', expect.stringMatching(/^b\w+$/), expect.stringMatching(/^b\w+$/)])
})

test('what is inside an arm has the block as its parent', () => {
  const program = normalizeProgram([
    { t: 'segun', id: 's', casos: [{}, { id: 'c', cuerpo: [{ t: 'romper', id: 'r' }] }] },
  ])
  expect(findBlock(program, 'c')).toMatchObject({ parent: { id: 's' }, index: 1 })
  expect(findBlock(program, 'r')).toMatchObject({ parent: { id: 's' }, index: 0 })
})

test('the names of a program', () => {
  // Two of these lines define names: `f(x)` gives `f` and `x`, and `v[w[1]]` gives `v` but not
  // `w`. With `a = 2` and `a×b := 1` nothing is defined. The unnamed function comes out as `g`,
  // and the loop without a variable counts with `k`.
  const lines = ['f(x) := x^2', 'v[w[1]] ← 3', 'a = 2', 'a×b := 1'].map((txt) => ({ t: 'linea', txt }))
  const cuerpo = [...lines, { t: 'funcion', params: ['*t'], cuerpo: [{ t: 'para' }] }]
  expect(programNames(normalizeProgram({ nombre: 'p', params: 'n = 2, f', cuerpo }))).toEqual({
    vars: ['n', 'x', 'v', 't', 'k'],
    functions: ['p', 'f', 'g'],
  })
  expect(readParameters('"a, (b", f(1, 2),')).toEqual(['"a, (b"', 'f(1, 2)'])
})

test('a library comes back as it was left, without what cannot be read', () => {
  const { disk, programs } = open()
  const first = programs.current()
  const copy = programs.duplicate(first.id)!
  expect(copy.prog.nombre).toBe(`${first.prog.nombre}2`)
  expect(idsOf(copy.prog.cuerpo).filter((id) => idsOf(first.prog.cuerpo).includes(id))).toEqual([])
  expect(programs.rename(copy.id, '2x')).toMatch(/no sirve/)
  expect(programs.rename(copy.id, first.prog.nombre)).toMatch(/Ya hay otro/)
  // Keeping its own name is no clash; `null` means that the rename went through.
  expect(programs.rename(copy.id, copy.prog.nombre)).toBeNull()
  ;(disk.stored as { programs: unknown[] }).programs.push(7, { id: 'x' })
  const again = open(disk.stored).programs
  expect(again.list()).toEqual(programs.list())
  expect(again.current().id).toBe(copy.id)
  expect(again.names(copy.id)).toEqual([first.prog.nombre])
})

test('a program is called by its name of now: by its copy, after a new name, and after that was taken back', () => {
  const { programs } = open()
  const make = (nombre: string, codigo: string) =>
    programs.create(programFromPseudocode({ nombre, params: 'n', codigo }))!
  const factorial = make('fac', 'si n < 2\n  devolver 1\ndevolver n*fac(n-1)')
  // With n = 4 the text shows 2·24 = 48 and the value is 24 + 1 = 25. One call sits inside a text,
  // so a rename must reach there too.
  const caller = make('usa', 'mostrar "fac {2fac(n)}"\ndevolver fac(n) + fac(1)')
  // Here `fac` is a variable, 7·4 = 28, and must be left alone when the program of that name is
  // renamed.
  const own = make('aparte', 'fac := 7\ndevolver fac*n')
  const results = () =>
    [factorial, caller, own].map(({ id, prog, prueba }) => {
      const { library } = programs
      const outcome = runWithTests(prog, { n: '4', ...prueba }, { library: library.call(programs, id) })
      return (
        'res' in outcome && (outcome.res.error?.msg ?? [outcome.res.salida[0]?.texto, outcome.res.valorTexto])
      )
    })
  const before = [
    [undefined, '24'],
    ['fac 48', '25'],
    [undefined, '28'],
  ]
  expect(results()).toEqual(before)

  const copy = programs.duplicate(factorial.id)!
  expect(printPseudocode(copy.prog.cuerpo).join(' ')).toContain('n*fac2(n-1)')

  // Taken before the rename, so it still holds the name `fac`; putting it back works like an undo.
  const snap = JSON.stringify(factorial.prog)
  expect(programs.rename(factorial.id, 'factorial')).toBeNull()
  expect(results()).toEqual(before)
  programs.update(factorial.id, { prog: JSON.parse(snap) })
  expect(results()).toEqual(before)

  // Other blocks in its place are another program, which nobody has called.
  const other = programFromPseudocode({ nombre: 'doble', params: 'n', codigo: 'devolver 2n' })
  programs.update(factorial.id, { prog: other })
  expect(results()[1]).toContain('«fac» no está definida')
})

test('an auxiliary function takes its calls along to its new name, and its copy only its own', () => {
  const codigo = 'función g(x)\n  si x < 2\n    devolver 1\n  devolver x*g(x-1)\ndevolver g(n)'
  const prog = programFromPseudocode({ nombre: 'p', params: 'n', codigo })
  const [original] = prog.cuerpo as AlgorithmBlock<'funcion'>[]
  const [copy] = copyBlocks([original!]) as AlgorithmBlock<'funcion'>[]
  prog.cuerpo.splice(1, 0, copy!)
  const written = () =>
    printPseudocode(prog.cuerpo)
      .join(' ')
      .match(/\w+(?=\()/g)
  renameFunction(prog, copy!, 'h')
  // The order is: original, its own call, copy, its own call, and the last line. That last call
  // stays with the original.
  expect(written()).toEqual(['g', 'g', 'h', 'h', 'g'])
  renameFunction(prog, original!, 'factorial')
  expect(written()).toEqual(['factorial', 'factorial', 'h', 'h', 'factorial'])
})

test('a library holds from one to sixty programs', () => {
  const { programs } = open()
  expect(programs.remove(programs.current().id).prog).toMatchObject({
    nombre: 'programa',
    cuerpo: [{ t: 'linea' }],
  })
  // One program is there already, so 59 more make sixty and the next `create` gives null.
  for (let n = 1; n < 60; n++) programs.create()
  expect(programs.create()).toBeNull()
  expect(new Set(programs.names()).size).toBe(60)
})
