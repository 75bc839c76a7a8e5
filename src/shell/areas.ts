/** The nine areas that sort the apps on the home screen, in order; each has a colour, `--area-` with its id. */
export const homeAreas = [
  { id: 'general', name: 'Cálculo general', short: 'General' },
  { id: 'graficas', name: 'Gráficas', short: 'Gráficas' },
  { id: 'algebra', name: 'Álgebra y álgebra lineal', short: 'Álgebra' },
  { id: 'geometria', name: 'Geometría y trigonometría', short: 'Geometría' },
  { id: 'calculo', name: 'Cálculo y análisis', short: 'Cálculo' },
  { id: 'discreta', name: 'Matemática discreta y lógica', short: 'Discreta' },
  { id: 'estadistica', name: 'Estadística y probabilidad', short: 'Estadística' },
  { id: 'numerico', name: 'Métodos numéricos y optimización', short: 'Numérico' },
  { id: 'aplicadas', name: 'Ciencias y finanzas', short: 'Ciencias' },
] as const

export type HomeAreaId = (typeof homeAreas)[number]['id']

/** The area's full name; an unknown id names itself. */
export function areaName(id: string): string {
  return homeAreas.find((area) => area.id === id)?.name ?? id
}
