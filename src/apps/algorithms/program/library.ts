import * as saved from '../../../kit/frames/schema.ts'
import { renameCalls } from '../text/rename-calls.ts'
import { copyBlocks, createBlock, newId } from './blocks.ts'
import { normalizeProgram } from './normalize.ts'
import {
  type AlgorithmProgram,
  isIdentifier,
  notANameMessage,
  parameterName,
  type TestValues,
} from './program.ts'

export const MAX_PROGRAMS = 60

export interface ProgramEntry {
  id: string
  prog: AlgorithmProgram
  prueba: TestValues
  /** When it last changed, in milliseconds. */
  updated: number
  /** The ids of the folded blocks. */
  plegados: string[]
}

interface SavedLibrary {
  version: 1
  programs: ProgramEntry[]
  currentId: string
}

export interface LibraryStorage {
  load(): unknown
  save(library: SavedLibrary): void
}

/** The saved programs; there is always one at least. Every change is saved at once. */
export class ProgramLibrary {
  private entries: ProgramEntry[] = []
  private currentId = ''
  /** The names under which the others call each program. */
  private calledNames = new Map<string, string>()
  /** Since the page was loaded, the last one at the end. */
  private readonly removed: ProgramEntry[] = []

  constructor(private readonly storage: LibraryStorage) {
    const programs = this.load()
    // Another window is to begin with the same one.
    if (!programs.length) this.save()
  }

  /** Reads the programs anew: another window has changed them. */
  load(): ProgramEntry[] {
    const { programs, currentId } = librarySchema.restore(this.storage.load())
    this.entries = programs.map((entry, at) =>
      entry.id && programs.findIndex(({ id }) => id === entry.id) === at ? entry : { ...entry, id: newId() },
    )
    if (!programs.length) this.entries = [newEntry(normalizeProgram(STARTING_PROGRAM), { n: '10' })]
    this.currentId = (this.get(currentId) ?? this.entries[0]!).id
    this.noteNames()
    return programs
  }

  /** The most recently changed first. */
  list(): ProgramEntry[] {
    return this.entries.toReversed().sort((a, b) => b.updated - a.updated)
  }

  current(): ProgramEntry {
    return this.get(this.currentId) ?? this.entries[0]!
  }

  get(id: string): ProgramEntry | null {
    return this.entries.find((entry) => entry.id === id) ?? null
  }

  names(exceptId?: string): string[] {
    return Object.keys(this.library(exceptId))
  }

  /** What a program may call or use by name. It inherits nothing: `constructor` is a name like any other. */
  library(exceptId?: string): Record<string, AlgorithmProgram> {
    const byName = Object.create(null)
    for (const { id, prog } of this.entries) if (id !== exceptId && prog.nombre) byName[prog.nombre] = prog
    return byName
  }

  select(id: string): ProgramEntry | null {
    const entry = this.get(id)
    if (!entry) return null
    this.currentId = id
    this.save()
    return entry
  }

  /** Adds a copy under a name that is free, and makes it the current one; null when the library is full. */
  create(program?: unknown, prueba: TestValues = {}): ProgramEntry | null {
    if (this.entries.length >= MAX_PROGRAMS) return null
    const prog = normalizeProgram(program)
    this.takeFreeName(prog)
    if (!prog.cuerpo.length) prog.cuerpo.push(createBlock('linea'))
    const entry = newEntry(prog, prueba)
    this.entries.push(entry)
    return this.select(entry.id)
  }

  /** Why that program cannot take that name; null when it can. */
  nameProblem(id: string, name: string): string | null {
    if (!isIdentifier(name)) return notANameMessage(name)
    return this.names(id).includes(name) ? `Ya hay otro programa que se llama «${name}».` : null
  }

  /** Gives the reason for a refusal, or null. */
  rename(id: string, name: string): string | null {
    const entry = this.get(id)
    if (!entry) return 'No encuentro ese programa.'
    const problem = this.nameProblem(id, name.trim())
    if (problem) return problem
    entry.prog.nombre = name.trim()
    this.update(id, {})
    return null
  }

  duplicate(id: string): ProgramEntry | null {
    const entry = this.get(id)
    return entry && this.create({ ...entry.prog, cuerpo: copyBlocks(entry.prog.cuerpo) }, entry.prueba)
  }

  /** Gives the program that is then the current one. */
  remove(id: string): ProgramEntry {
    this.removed.push(...this.entries.filter((entry) => entry.id === id))
    this.entries = this.entries.filter((entry) => entry.id !== id)
    if (!this.entries.length) return this.create()!
    return this.select(this.get(this.currentId)?.id ?? this.list()[0]!.id)!
  }

  get hasRemoved(): boolean {
    return this.removed.length > 0
  }

  /** Brings back the program that was removed last, as the current one; null when there is none, or the library is full. */
  bringBack(): ProgramEntry | null {
    const entry = this.entries.length < MAX_PROGRAMS && this.removed.pop()
    if (!entry) return null
    this.takeFreeName(entry.prog)
    this.entries.push(entry)
    return this.select(entry.id)
  }

  /** Where the same blocks have another name than before, all that call them call them by that, they too. */
  update(id: string, { prog, prueba }: { prog?: AlgorithmProgram; prueba?: TestValues }): void {
    const entry = this.get(id)
    if (!entry) return
    if (prog) entry.prog = prog
    // A value belongs to its parameter: another one of that name begins without.
    const names = new Set(entry.prog.params.map(parameterName))
    const values = Object.entries(prueba ?? entry.prueba).filter(([name]) => names.has(name))
    entry.prueba = testValues.restore(Object.fromEntries(values))
    entry.updated = Date.now()
    const called = this.calledNames.get(identityOf(entry)) ?? ''
    for (const { prog } of this.entries) renameCalls(prog, called, entry.prog.nombre)
    this.save()
  }

  setFolds(id: string, blockIds: Iterable<string>): void {
    const entry = this.get(id)
    if (!entry) return
    entry.plegados = [...new Set(blockIds)]
    this.save()
  }

  /** A recursive program goes on calling itself. */
  private takeFreeName(prog: AlgorithmProgram) {
    const wanted = prog.nombre || 'programa'
    prog.nombre = uniqueName(wanted, this.names())
    renameCalls(prog, wanted, prog.nombre)
  }

  private noteNames() {
    this.calledNames = new Map(this.entries.map((entry) => [identityOf(entry), entry.prog.nombre]))
  }

  private save() {
    this.noteNames()
    this.storage.save({ version: 1, programs: this.entries, currentId: this.currentId })
  }
}

const testValues = saved.dictionary('', 200)

export const librarySchema = saved.record({
  programs: saved.list(
    {
      id: '',
      prog: saved.required(
        new saved.Schema(
          () => normalizeProgram(null),
          (value) => (value && typeof value === 'object' ? normalizeProgram(value) : undefined),
        ),
      ),
      prueba: testValues,
      updated: 0,
      plegados: saved.list('', 5000),
    },
    MAX_PROGRAMS,
  ),
  currentId: saved.view(''),
})

function newEntry(prog: AlgorithmProgram, prueba: TestValues): ProgramEntry {
  return { id: newId(), prog, prueba: testValues.restore(prueba), updated: Date.now(), plegados: [] }
}

/** The assistant may put other blocks in the place of a program's own: those are another one. */
const identityOf = ({ id, prog }: ProgramEntry) => `${id} ${prog.cuerpo[0]?.id}`

const STARTING_PROGRAM = {
  nombre: 'sumaCuadrados',
  params: ['n'],
  doc: 'Suma los cuadrados de los n primeros números naturales.',
  cuerpo: [
    { t: 'linea', txt: 'S := 0' },
    { t: 'para', var: 'k', desde: '1', hasta: 'n', cuerpo: [{ t: 'linea', txt: 'S := S + k^2' }] },
    { t: 'devolver', txt: 'S' },
  ],
}

/** The name, or else the first of name2, name3… that is free. */
export function uniqueName(wanted: string, taken: string[]): string {
  let name = wanted
  for (let n = 2; taken.includes(name); n++) name = `${wanted}${n}`
  return name
}
