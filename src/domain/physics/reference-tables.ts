/**
 * A small table of typical values: each row has a value for each column. Those of water, sea water and air agree with
 * the package iapws 1.5; those of the gases, ethanol, ether, acetone's surface tension and benzene with CoolProp 8, and
 * the heats of combustion of pure gases and alcohols with the package chemicals 1.5. The rest are the usual figures of textbooks, and were compared with nothing.
 */
export interface ReferenceTable {
  title: string
  note: string
  cols: readonly (readonly [label: string, unit: string])[]
  rows: readonly (readonly [name: string, ...values: number[]])[]
}

// biome-ignore format: several short rows to a line
export const REFERENCE_TABLES: readonly ReferenceTable[] = [
  {
    title: 'Velocidad del sonido',
    note: 'A 20 °C. En los sólidos, ondas longitudinales en un medio extenso: en una varilla van más despacio.',
    cols: [['v', 'm/s']],
    rows: [
      ['Dióxido de carbono', 267], ['Aire', 343], ['Helio', 1007], ['Hidrógeno', 1304], ['Etanol', 1162],
      ['Mercurio', 1451], ['Agua', 1482], ['Agua de mar', 1522], ['Plomo', 2160], ['Cobre', 4760],
      ['Vidrio Pyrex', 5640], ['Acero', 5940], ['Aluminio', 6420],
    ],
  },
  {
    title: 'Viscosidad',
    note: 'Viscosidad dinámica a 20 °C, salvo donde se indica. 1 mPa·s = 1 cP.',
    cols: [['η', 'mPa·s']],
    rows: [
      ['Hidrógeno', 0.0088], ['Aire', 0.0182], ['Agua (100 °C)', 0.282], ['Acetona', 0.32], ['Agua', 1.002],
      ['Etanol', 1.2], ['Mercurio', 1.55], ['Sangre (37 °C)', 3.5], ['Aceite de oliva', 84], ['Glicerina', 1412],
    ],
  },
  {
    title: 'Tensión superficial',
    note: 'Frente al aire y a 20 °C, salvo donde se indica.',
    cols: [['γ', 'mN/m']],
    rows: [
      ['Éter etílico', 17], ['Etanol', 22.3], ['Acetona', 23.7], ['Agua jabonosa', 25], ['Benceno', 28.9],
      ['Aceite de oliva', 32], ['Agua (100 °C)', 58.9], ['Glicerina', 63.4], ['Agua', 72.8], ['Mercurio', 486.5],
    ],
  },
  {
    title: 'Permitividad relativa',
    note: 'Constante dieléctrica a 20 °C y baja frecuencia: ε = εᵣ·ε₀.',
    cols: [['εᵣ', '']],
    rows: [
      ['Vacío', 1], ['Aire', 1.00054], ['Teflón (PTFE)', 2.1], ['Polietileno', 2.3], ['Poliestireno', 2.6],
      ['Papel', 3.7], ['Vidrio Pyrex', 4.7], ['Mica', 5.4], ['Silicio', 11.7], ['Etanol', 25.3], ['Agua', 80.2],
    ],
  },
  {
    title: 'Función de trabajo',
    note: 'Muestras policristalinas. La luz solo arranca electrones si su longitud de onda es menor que λ₀ = hc/W.',
    cols: [['W', 'eV'], ['λ₀', 'nm']],
    rows: [
      ['Cesio', 2.14, 579], ['Potasio', 2.29, 541], ['Sodio', 2.36, 525], ['Calcio', 2.87, 432],
      ['Plata', 4.26, 291], ['Aluminio', 4.28, 290], ['Zinc', 4.33, 286], ['Tungsteno', 4.55, 272],
      ['Cobre', 4.65, 267], ['Oro', 5.1, 243], ['Platino', 5.65, 219],
    ],
  },
  {
    title: 'Calor de combustión',
    note: 'Poder calorífico superior: incluye el calor que cede el agua formada al condensarse.',
    cols: [['Q', 'MJ/kg']],
    rows: [
      ['Hidrógeno', 141.8], ['Metano', 55.5], ['Propano', 50.3], ['Butano', 49.5], ['Gasolina', 46.5],
      ['Gasóleo', 45.6], ['Grafito', 32.8], ['Etanol', 29.7], ['Metanol', 22.7], ['Madera seca', 20],
      ['Glucosa', 15.6],
    ],
  },
]
