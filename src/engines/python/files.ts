import type { PythonFiles } from './start.ts'

/**
 * What the page's next Python worker starts from. A worker that has started hands back the compiled runtime and the
 * picture of the memory; its client assigns them here, so that no other has to fetch and compile them again.
 */
export const pythonFiles: PythonFiles = {
  base: new URL(`${import.meta.env.BASE_URL}python/`, document.baseURI).href,
}
