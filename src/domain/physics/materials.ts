/*
 * Typical values at 20 °C and 1 atm, from no one source. Those of the elements (but for specific and latent heats and n)
 * were compared with the table of pymatgen 2022.11, and the thermal ones of water, ice, steam, sea water and air with
 * the formulations of the package iapws 1.5. The specific and latent heats of the elements, salt, ethanol and glycerine
 * agree within 5 % with the package chemicals 1.5, and the gases and ethanol within 3 % with CoolProp 8. The rest (alloys,
 * minerals, mixtures, building materials, woods and polymers) are the usual round figures, and were compared with nothing.
 */

/** `short` heads a column, `note` says how to read it. */
export const MATERIAL_COLUMNS = [
  column('rho', 'Densidad', 'ρ', 'kg/m³', 'En maderas, rocas y espumas cambia de una muestra a otra'),
  column('c', 'Calor específico', 'c', 'J/(kg·K)', 'A presión constante'),
  column('Tf', 'Punto de fusión', 'T fusión', '°C', 'Aleaciones, vidrios y polímeros funden en un intervalo'),
  column('Te', 'Punto de ebullición', 'T ebull.', '°C', 'A 1 atm; sin valor si se descompone o sublima'),
  column('E', 'Módulo de Young', 'E', 'GPa', 'En las maderas, a lo largo de la fibra'),
  column('n', 'Índice de refracción', 'n', '', 'A 589 nm; los gases, a 0 °C; el silicio, en el infrarrojo'),
  column('mohs', 'Dureza de Mohs', 'Mohs', '', 'Del talco (1) al diamante (10)'),
  column('k', 'Conductividad térmica', 'k', 'W/(m·K)', 'Cerca de la temperatura ambiente'),
  column(
    'rhoE',
    'Resistividad eléctrica',
    'ρ eléc.',
    'Ω·m',
    'En los aislantes, solo el orden de magnitud; el agua, pura',
  ),
  column('alpha', 'Dilatación lineal', 'α', '10⁻⁶/K', 'Solo en sólidos'),
  column('Lf', 'Calor latente de fusión', 'L fusión', 'kJ/kg', 'En el punto de fusión'),
  column('Lv', 'Calor latente de vaporización', 'L vapor.', 'kJ/kg', 'En el punto de ebullición'),
] as const

/**
 * One of the column objects. The `as const` on the list makes this a union of the columns rather
 * than one widened object type, but only `k` keeps its literal there; the texts are plain strings.
 */
export type MaterialColumn = (typeof MATERIAL_COLUMNS)[number]
/**
 * The union of the column keys, from 'rho' to 'Lv', taken from the list so that a record cannot
 * lack one or misspell it. A new column widens this union by itself, but `Row` is written out by
 * hand: it needs one more `Value`, and every row of the table one more number or null at the same
 * place.
 */
type MaterialProperty = MaterialColumn['k']

/**
 * The names double as the `cat` of each record, so renaming one here makes the calls of `family`
 * that still use the old name fail to compile. The table does not follow this order, and
 * 'Líquidos' comes up twice in it, as mercury stands right after the metals. To group records,
 * compare `cat` and do not count on neighbours in the table.
 */
export const MATERIAL_FAMILIES = [
  'Metales',
  'No metales y cristales',
  'Líquidos',
  'Gases',
  'Construcción y piedra',
  'Maderas y polímeros',
] as const

/**
 * Restricts the first argument of `family` to the names above, so a misspelt one is a type error
 * and not a new group.
 */
type Family = (typeof MATERIAL_FAMILIES)[number]
/**
 * Zero is a real value and not a gap: ice and water melt at 0 °C. Test for null, since a check for
 * truthiness would drop those melting points.
 */
type Value = number | null
/** A property that does not apply, or has no one value, is null. */
export type MaterialRecord = { name: string; formula: string; cat: Family } & Record<MaterialProperty, Value>

/** A name, a formula, and the properties in the order of the columns. */
type Row = [
  string,
  string,
  Value,
  Value,
  Value,
  Value,
  Value,
  Value,
  Value,
  Value,
  Value,
  Value,
  Value,
  Value,
]
/**
 * Stands for null in the rows, so that the gaps stay narrow and the numbers are easy to line up.
 * It has to be declared above the table, which reads it while the module loads; further down, the
 * first row would throw a ReferenceError. A gap cannot be left out of a row, because each later
 * number would move one column to the left.
 */
const _ = null

// biome-ignore format: a row to a line
export const MaterialsTable: readonly MaterialRecord[] = [
  ...family('Metales', [
    ['Aluminio', 'Al', 2700, 897, 660.3, 2470, 69, _, 2.75, 237, 2.65e-8, 23.1, 397, 10500],
    ['Cobre', 'Cu', 8960, 385, 1084.6, 2562, 117, _, 3, 401, 1.68e-8, 16.5, 209, 4730],
    ['Hierro', 'Fe', 7874, 449, 1538, 2861, 211, _, 4, 80.4, 9.61e-8, 11.8, 247, 6090],
    ['Acero al carbono', 'Fe C', 7850, 490, 1450, _, 200, _, 4.5, 50, 1.43e-7, 12, 270, _],
    ['Acero inoxidable', 'Fe Cr Ni', 8000, 500, 1400, _, 193, _, 5.5, 16, 6.9e-7, 17.3, _, _],
    ['Plomo', 'Pb', 11340, 129, 327.5, 1749, 16, _, 1.5, 35.3, 2.08e-7, 28.9, 23, 866],
    ['Oro', 'Au', 19300, 129, 1064.2, 2856, 79, _, 2.5, 318, 2.21e-8, 14.2, 63.7, 1645],
    ['Plata', 'Ag', 10490, 235, 961.8, 2162, 83, _, 2.5, 429, 1.59e-8, 18.9, 105, 2360],
    ['Platino', 'Pt', 21450, 133, 1768.3, 3825, 168, _, 3.5, 71.6, 1.05e-7, 8.8, 114, 2400],
    ['Zinc', 'Zn', 7140, 388, 419.5, 907, 108, _, 2.5, 116, 5.9e-8, 30.2, 112, 1770],
    ['Estaño', 'Sn', 7290, 227, 231.9, 2602, 50, _, 1.5, 66.8, 1.15e-7, 22, 59.2, 2490],
    ['Níquel', 'Ni', 8908, 444, 1455, 2913, 200, _, 4, 90.9, 6.93e-8, 13.4, 298, 6430],
    ['Titanio', 'Ti', 4506, 523, 1668, 3287, 116, _, 6, 21.9, 4.2e-7, 8.6, 296, 8880],
    ['Tungsteno', 'W', 19250, 132, 3422, 5555, 411, _, 7.5, 173, 5.28e-8, 4.5, 285, 4390],
    ['Magnesio', 'Mg', 1738, 1023, 650, 1090, 45, _, 2.5, 156, 4.39e-8, 24.8, 349, 5270],
    ['Sodio', 'Na', 968, 1228, 97.8, 883, 10, _, 0.5, 142, 4.77e-8, 71, 113, 4240],
    ['Uranio', 'U', 19100, 116, 1135, 4131, 208, _, 6, 27.5, 2.8e-7, 13.9, 38.4, 1750],
    ['Latón', 'Cu Zn', 8530, 380, 920, _, 110, _, 3, 120, 6.2e-8, 19.9, 168, _],
    ['Bronce', 'Cu Sn', 8800, 380, 950, _, 110, _, 3, 50, 1.6e-7, 18, _, _],
  ]),
  ...family('Líquidos', [
    ['Mercurio', 'Hg', 13534, 140, -38.8, 356.7, _, _, _, 8.3, 9.61e-7, _, 11.4, 295],
  ]),
  ...family('No metales y cristales', [
    ['Silicio', 'Si', 2329, 705, 1414, 3265, 150, 3.42, 6.5, 148, 2300, 2.6, 1790, 12800],
    ['Diamante', 'C', 3515, 509, _, _, 1050, 2.417, 10, 2200, 1e12, 1, _, _],
    ['Grafito', 'C', 2200, 709, _, _, 10, _, 1.5, 130, 1e-5, 4, _, _],
    ['Azufre', 'S', 2070, 708, 115.2, 444.6, 17.8, 1.96, 2, 0.205, 2e15, 64, 53.6, 306],
    ['Cuarzo', 'SiO₂', 2650, 740, 1713, 2950, 97, 1.544, 7, 7.7, 1e14, 13.2, 160, _],
    ['Vidrio común', '', 2500, 840, 1000, _, 70, 1.52, 5.5, 1, 1e12, 9, _, _],
    ['Vidrio Pyrex', '', 2230, 750, 1250, _, 64, 1.474, 6, 1.14, 1e13, 3.3, _, _],
    ['Sal común', 'NaCl', 2165, 864, 800.7, 1465, 40, 1.544, 2.5, 6.5, 1e15, 40, 482, 2920],
    ['Hielo (0 °C)', 'H₂O', 917, 2100, 0, 100, 9, 1.309, 1.5, 2.2, 1e7, 51, 334, 2257],
  ]),
  ...family('Líquidos', [
    ['Agua', 'H₂O', 998, 4184, 0, 100, _, 1.333, _, 0.598, 2.4e5, _, 334, 2257],
    ['Agua de mar', '', 1025, 3993, -1.9, 100.6, _, 1.339, _, 0.596, 0.21, _, 330, 2180],
    ['Etanol', 'C₂H₅OH', 789, 2440, -114.1, 78.3, _, 1.361, _, 0.169, 7e6, _, 107, 838],
    ['Glicerina', 'C₃H₈O₃', 1261, 2380, 18.1, 290, _, 1.474, _, 0.285, 1.6e5, _, 199, 663],
    ['Aceite de oliva', '', 915, 1970, -6, _, _, 1.467, _, 0.17, 1e10, _, _, _],
    ['Gasolina', '', 740, 2220, _, _, _, 1.42, _, 0.13, 1e11, _, _, 350],
    ['Leche', '', 1030, 3930, -0.52, 100.2, _, 1.35, _, 0.55, 2.2, _, 294, _],
    ['Sangre', '', 1060, 3620, -0.56, _, _, 1.35, _, 0.52, 1.6, _, _, _],
  ]),
  ...family('Gases', [
    ['Aire', 'N₂ + O₂', 1.204, 1005, _, _, _, 1.000293, _, 0.0259, _, _, _, _],
    ['Oxígeno', 'O₂', 1.331, 918, -218.8, -183, _, 1.000271, _, 0.026, _, _, 13.9, 213],
    ['Nitrógeno', 'N₂', 1.165, 1040, -210, -195.8, _, 1.000298, _, 0.0255, _, _, 25.7, 199],
    ['Hidrógeno', 'H₂', 0.0838, 14300, -259.2, -252.8, _, 1.000139, _, 0.183, _, _, 58, 449],
    ['Helio', 'He', 0.1664, 5193, _, -268.9, _, 1.000035, _, 0.153, _, _, _, 20.7],
    ['Dióxido de carbono (sublima a −78,5 °C)', 'CO₂', 1.839, 846, _, _, _, 1.00045, _, 0.0162, _, _, _, _],
    ['Vapor de agua (100 °C)', 'H₂O', 0.598, 2080, 0, 100, _, 1.000254, _, 0.0246, _, _, 334, 2257],
  ]),
  ...family('Construcción y piedra', [
    ['Hormigón', '', 2300, 880, _, _, 30, _, 6, 1.4, 1e6, 12, _, _],
    ['Ladrillo', '', 1900, 840, _, _, 15, _, 3, 0.72, 1e6, 5.5, _, _],
    ['Granito', '', 2700, 790, 1240, _, 50, _, 6.5, 2.8, 1e6, 8, _, _],
    ['Mármol', 'CaCO₃', 2700, 880, _, _, 55, _, 3, 2.8, 1e8, 7, _, _],
    ['Arena seca', 'SiO₂', 1600, 830, 1700, _, _, _, 7, 0.27, 1e4, _, _, _],
  ]),
  ...family('Maderas y polímeros', [
    ['Madera de pino', '', 500, 1700, _, _, 10, _, _, 0.12, 1e14, 4, _, _],
    ['Madera de roble', '', 750, 1700, _, _, 12, _, _, 0.17, 1e14, 5, _, _],
    ['Corcho', '', 240, 1900, _, _, 0.02, _, _, 0.045, 1e10, 180, _, _],
    ['Caucho natural', '(C₅H₈)ₙ', 920, 1900, _, _, 0.002, 1.519, _, 0.13, 1e13, 220, _, _],
    ['Poliestireno expandido', '(C₈H₈)ₙ', 20, 1300, 240, _, 0.005, _, _, 0.035, 1e14, 70, _, _],
    ['PVC', '(C₂H₃Cl)ₙ', 1380, 900, 180, _, 3, 1.54, _, 0.19, 1e14, 70, _, _],
    ['Polietileno (HDPE)', '(C₂H₄)ₙ', 950, 1900, 131, _, 1, 1.54, _, 0.48, 1e15, 150, 200, _],
    ['Nailon', '(C₁₂H₂₂N₂O₂)ₙ', 1140, 1700, 260, _, 3, 1.53, _, 0.25, 1e12, 80, 70, _],
    ['Teflón (PTFE)', '(C₂F₄)ₙ', 2200, 1000, 327, _, 0.5, 1.35, _, 0.25, 1e18, 100, _, _],
    ['Acrílico (PMMA)', '(C₅H₈O₂)ₙ', 1180, 1470, 160, _, 3.2, 1.491, 3, 0.19, 1e14, 70, _, _],
    ['Papel', '', 800, 1340, _, _, 3, _, _, 0.1, 1e10, _, _, _],
    ['Cera de parafina', 'CₙH₂ₙ₊₂', 900, 2500, 57, 370, 0.2, 1.45, _, 0.25, 1e15, 130, 210, _],
    ['Lana de vidrio', '', 25, 840, _, _, _, _, _, 0.038, _, _, _, _],
  ]),
]

/**
 * The type parameter keeps the key as a literal, such as 'rho', where a plain string parameter
 * would turn `MaterialProperty` into string and stop the checks on records. It must remain a
 * function declaration: the list of columns calls it further up while the module loads, which
 * works only because declarations are hoisted. An empty unit marks a pure number, as for the
 * refractive index and the Mohs hardness.
 */
function column<Key extends string>(k: Key, name: string, short: string, unit: string, note: string) {
  return { k, name, short, unit, note }
}

/**
 * Turns the rows of one family into records and gives each the same `cat`, keeping their order.
 * Like `column` it is called above its own place and relies on hoisting. It reads
 * `MATERIAL_COLUMNS` as it runs, so that list has to stay above the table.
 */
function family(cat: Family, rows: Row[]): MaterialRecord[] {
  return rows.map(([name, formula, ...values]) => {
    // Place alone ties a number to its property. For aluminium, 2700 at 0 becomes `rho`, 897 at 1
    // becomes `c` and 23.1 at 9 becomes `alpha`, which its unit makes 23.1·10⁻⁶ per kelvin. Moving
    // a column without moving the same place in every row would relabel the numbers with no type
    // error, as they all share the type `Value`.
    const properties = Object.fromEntries(MATERIAL_COLUMNS.map(({ k }, at) => [k, values[at]]))
    // `Object.fromEntries` knows its keys only as strings, hence the cast; it checks nothing, so a
    // missing number would pass as undefined. The properties are spread last, so a column with the
    // key name, formula or cat would overwrite that field.
    return { name, formula, cat, ...(properties as Record<MaterialProperty, Value>) }
  })
}
