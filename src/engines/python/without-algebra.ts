const END_BYTES = 22
const HEAD_BYTES = 46

/** Blots SymPy's files out of an archive's list of contents, so that Python finds none of them. */
export function hideAlgebra(archive: Uint8Array<ArrayBuffer>): void {
  const view = new DataView(archive.buffer)
  const short = (at: number) => view.getUint16(at, true)
  const end = archive.length - END_BYTES
  for (let at = view.getUint32(end + 16, true); at < end; ) {
    const [name, extra, comment] = [short(at + 28), short(at + 30), short(at + 32)]
    const start = at + HEAD_BYTES
    const path = archive.subarray(start, start + name)
    if (new TextDecoder().decode(path).startsWith('sympy/')) path.fill(0)
    at = start + name + extra + comment
  }
}
