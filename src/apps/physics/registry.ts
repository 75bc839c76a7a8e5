import { TAB_NAMES } from './tab-names.ts'

export type TabId = keyof typeof TAB_NAMES
export const TAB_IDS = Object.keys(TAB_NAMES) as TabId[]

/** Puts the files that the build has found in the tabs' folders in the order of the strip. */
export function inTabOrder<File>(found: Record<string, File>): { id: TabId; title: string; file: File }[] {
  const byFolder = new Map(Object.entries(found).map(([path, file]) => [path.split('/').at(-2), file]))
  return TAB_IDS.flatMap((id) => {
    const file = byFolder.get(id)
    return file ? [{ id, title: TAB_NAMES[id], file }] : []
  })
}
