import type { SavedState } from '../../../kit/frames/saved-state.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { STARTER_PROGRAM } from './examples.ts'

/** The storage holds about five times this for all apps, and an exam begins by copying it. */
const RECORD_CHARACTERS = 1_000_000
const DEFAULT_NAME = 'programa.py'

export const programSchema = saved
  .record({
    files: saved.list(
      {
        id: '',
        name: DEFAULT_NAME,
        code: saved.required(saved.text('', Number.POSITIVE_INFINITY)),
        /** What its `input()` is given beforehand, line by line. */
        inputs: '',
        updated: 0,
      },
      Number.POSITIVE_INFINITY,
    ),
    currentId: saved.view(''),
  })
  // Once, all programs shared them.
  .after(({ inputs = '', files, ...rest }) => ({
    ...rest,
    files: Array.isArray(files) ? files.map((file) => ({ inputs, ...file })) : files,
  }))

type ProgramRecord = saved.StateOf<typeof programSchema>
export type ProgramFile = ProgramRecord['files'][number]

/** The user's programs. There is always one, and always a current one; every change is saved. */
export class ProgramFiles {
  private readonly record: ProgramRecord
  /** Since the page was loaded, the last one at the end. */
  private readonly removed: ProgramFile[] = []

  constructor(private readonly storage: Pick<SavedState<ProgramRecord>, 'state' | 'persist'>) {
    this.record = storage.state
    for (const file of this.record.files) if (!file.id || this.get(file.id) !== file) file.id = newId()
    if (!this.record.files.length) this.create(DEFAULT_NAME, STARTER_PROGRAM)
  }

  /** The most recently changed first. */
  list(): ProgramFile[] {
    return this.record.files.toReversed().sort((a, b) => b.updated - a.updated)
  }

  get(id: string): ProgramFile | null {
    return this.record.files.find((file) => file.id === id) ?? null
  }

  current(): ProgramFile {
    return this.get(this.record.currentId) ?? this.record.files[0]!
  }

  select(id: string): ProgramFile {
    if (this.get(id)) this.record.currentId = id
    this.storage.persist()
    return this.current()
  }

  /** The new file, which becomes the current one; null when there is no room for it. */
  create(name = DEFAULT_NAME, code = '', inputs = ''): ProgramFile | null {
    const file = {
      id: newId(),
      name: this.freeName(name),
      code: code.replace(/\r\n?/g, '\n'),
      inputs,
      updated: Date.now(),
    }
    if (!this.fits([...this.record.files, file])) return null
    this.record.files.push(file)
    return this.select(file.id)
  }

  rename(id: string, name: string): void {
    this.change(id, { name: this.freeName(name, id) })
  }

  duplicate(id: string): ProgramFile | null {
    const file = this.get(id)
    return file && this.create(`${file.name.replace(/\.py$/i, '')} (copia).py`, file.code, file.inputs)
  }

  /** Gives the file that is current afterwards. */
  remove(id: string): ProgramFile {
    const current = this.current()
    this.removed.push(...this.record.files.filter((file) => file.id === id))
    this.record.files = this.record.files.filter((file) => file.id !== id)
    if (!this.record.files.length) this.create()
    return this.select(current.id === id ? this.list()[0]!.id : current.id)
  }

  /** Brings back the program that was removed last, as the current one; null when there is none, or no room for it. */
  bringBack(): ProgramFile | null {
    const file = this.removed.at(-1)
    if (!file || !this.fits([...this.record.files, file])) return null
    this.removed.pop()
    // One that stood in for it, because there is always one.
    if (this.record.files.length === 1 && !this.current().code) this.record.files = []
    this.record.files.push({ ...file, name: this.freeName(file.name) })
    return this.select(file.id)
  }

  hasRoomFor(id: string, code: string): boolean {
    return this.fits(this.record.files.map((file) => (file.id === id ? { ...file, code } : file)))
  }

  setCode(id: string, code: string): void {
    if (this.get(id)?.code !== code) this.change(id, { code })
  }

  setInputs(id: string, inputs: string): void {
    this.change(id, { inputs })
  }

  private change(id: string, fields: Partial<ProgramFile>): void {
    Object.assign(this.get(id) ?? {}, fields, { updated: Date.now() })
    this.storage.persist()
  }

  private fits(files: ProgramFile[]): boolean {
    return JSON.stringify({ ...this.record, files }).length < RECORD_CHARACTERS
  }

  /** "a.py", or else "a (2).py", "a (3).py"… */
  private freeName(wanted: string, own?: string): string {
    const taken = new Set(this.record.files.filter(({ id }) => id !== own).map(({ name }) => name))
    const [, stem, ending = ''] = /^(.*?)(\.\w+)?$/s.exec(wanted.slice(0, 120))!
    let name = stem + ending
    for (let n = 2; taken.has(name); n++) name = `${stem} (${n})${ending}`
    return name
  }
}

const newId = () => Date.now().toString(36) + Math.random().toString(36).slice(2, 8)
