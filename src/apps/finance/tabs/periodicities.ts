/** By the periods in a year. */
export const PERIODICITIES = {
  '1': 'Anual',
  '2': 'Semestral',
  '3': 'Cuatrimestral',
  '4': 'Trimestral',
  '6': 'Bimestral',
  '12': 'Mensual',
  '24': 'Quincenal',
  '52': 'Semanal',
  '360': 'Diaria comercial',
  '365': 'Diaria',
}

/** In a list, the number is enough to tell the two daily ones apart. */
export const PERIODICITY_OPTIONS = Object.entries(PERIODICITIES).map(
  ([m, name]) => [m as keyof typeof PERIODICITIES, `${name.replace(' comercial', '')} (${m})`] as const,
)
