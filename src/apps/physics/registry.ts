/** Every tab of the lab, in the order of the strip. A tab is offered once `tabs/<id>/` exists. */
const TAB_TITLES = {
  pend: 'Péndulos',
  spring: 'Masa-resorte',
  incline: 'Plano inclinado',
  desc: 'Cicloide',
  circ: 'Circular',
  proj: 'Tiro parabólico',
  kepler: 'Leyes de Kepler',
  doppler: 'Efecto Doppler',
  liss: 'Lissajous',
  ripple: 'Cubeta de ondas',
  thermo: 'Termómetro',
  gases: 'Gases',
  brn: 'Bernoulli',
  hid: 'Hidrostática',
  arq: 'Flotación',
  opt: 'Espejos y lentes',
  dif: 'Difracción',
  charges: 'Cargas eléctricas',
  res: 'Resistencias',
  dy: 'Δ ⇄ Y',
  rlc: 'Circuito RLC',
  cap: 'Condensadores',
  opamp: 'Amplificador operacional',
  filtros: 'Filtros',
  tbl: 'Constantes y tablas',
}

export type TabId = keyof typeof TAB_TITLES
export const TAB_IDS = Object.keys(TAB_TITLES) as TabId[]

/** Puts the files that the build has found in the tabs' folders in the order of the strip. */
export function inTabOrder<File>(found: Record<string, File>): { id: TabId; title: string; file: File }[] {
  const byFolder = new Map(Object.entries(found).map(([path, file]) => [path.split('/').at(-2), file]))
  return TAB_IDS.flatMap((id) => {
    const file = byFolder.get(id)
    return file ? [{ id, title: TAB_TITLES[id], file }] : []
  })
}
