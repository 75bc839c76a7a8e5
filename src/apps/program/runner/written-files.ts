import type { Python } from '../../../engines/python/start.ts'

/** What programs have written into the folder that they run in, by its path. */
export type WrittenFiles = Record<string, Uint8Array>

/** More is not carried from one Python to the next. */
const ROOM_BYTES = 20_000_000

export function readWrittenFiles({ FS }: Python, folder = FS.cwd()): WrittenFiles {
  const files: WrittenFiles = {}
  let room = ROOM_BYTES
  function read(path: string) {
    const { mode, size } = FS.stat(path)
    if (FS.isDir(mode))
      for (const name of FS.readdir(path)) if (!/^\.\.?$/.test(name)) read(`${path}/${name}`)
    if (!FS.isFile(mode) || size > room) return
    room -= size
    files[path] = FS.readFile(path)
  }
  read(folder)
  return files
}

export function writeFilesAgain({ FS }: Python, files: WrittenFiles): void {
  for (const [path, bytes] of Object.entries(files)) {
    FS.mkdirTree(path.slice(0, path.lastIndexOf('/')))
    FS.writeFile(path, bytes)
  }
}
