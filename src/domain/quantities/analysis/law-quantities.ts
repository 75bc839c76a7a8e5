/**
 * Which quantities the letters of well-known laws are, so that P is no power in P·V = n·R·T. `PVT:nR` stands for each formula that
 * has P, V and T, perhaps n and R, and no other letter. The quantities are named as in the tables of letters, the likeliest first;
 * a letter that is none of them keeps its usual meaning. The first law that agrees with the verdict on the formula is told.
 */
const quantities: readonly (readonly [laws: string, quantities: string])[] = [
  // P = P0 may belong to any law: both its usual quantity and this one are named.
  ['P V Q T p', ''],
  ['P V Q T p', 'presión, volumen, carga, temperatura'],
  // Gases
  [
    'PV:ΠTc PVT:nRc PVn:RT pV:nRTc VT:nR PT:nR pT:nR Vn',
    'presión, volumen, temperatura, constante de los gases, constante',
  ],
  ['γVT γVp γVP γVη γWT:nR', 'coeficiente adiabático, presión, volumen, temperatura, constante de los gases'],
  ['RTM:PpVmρdvγ', 'presión, volumen, temperatura, constante de los gases, masa molar, densidad'],
  ['RT:PpV', 'presión, volumen molar, temperatura, constante de los gases'],
  ['pNVE PNVE', 'presión, volumen, número'],
  ['kT:PpVNnE', 'presión, volumen, temperatura, constante de Boltzmann, número'],
  // Heat
  ['SnR:V', 'entropía, volumen, constante de los gases'],
  ['WpV WPV WnT:RV', 'presión, volumen, temperatura, constante de los gases'],
  [
    'UQ:WPpV UT:mcCnRQVH UpV:HQ UPV:HQ',
    'energía interna, entalpía, presión, volumen, temperatura, constante de los gases, calor específico, calor molar',
  ],
  [
    'QT:mcCnLSWη Qmc:t QmL mT:cLS mCT:LS ηT:QW eT',
    'temperatura, calor específico, calor molar, capacidad calorífica, calor latente, entropía',
  ],
  [
    'QkT:ALdetSx QλT:ALdetSx HkT:ALdeSx',
    'calor, flujo de calor, conductividad térmica, tiempo, temperatura, superficie, espacio',
  ],
  ['αR:Tt', 'temperatura, coeficiente de temperatura'],
  ['αT:LlV αt:LlV βT:VS γT:V Vβt Vγt Vαθ Vβθ Vγθ', 'temperatura, volumen, coeficiente de dilatación'],
  ['αρ:tT', 'resistividad, temperatura, coeficiente de temperatura'],
  ['λT', 'longitud de onda, temperatura'],
  ['Tekt', 'temperatura, constante de velocidad'],
  // Chemistry
  ['CV:n cV:n', 'concentración, volumen'],
  ['MV:n', 'molaridad, volumen'],
  ['nmM', 'masa molar'],
  ['PX Px', 'presión, fracción molar'],
  ['K KRT:n', 'constante de equilibrio, constante de los gases, temperatura'],
  ['GRT:KQ', 'energía libre molar, constante de los gases, temperatura, número'],
  ['CnR', 'capacidad calorífica, constante de los gases'],
  ['nzF:Q', 'carga, número de electrones, constante de Faraday'],
  ['MIFn:mt', 'masa molar, constante de Faraday, número'],
  ['H', 'entalpía'],
  ['AI', 'absorbancia, intensidad de una onda'],
  ['FRT:EnQ', 'fuerza electromotriz, temperatura, constante de los gases, constante de Faraday, número'],
  // Liquids
  ['ρV:mM dV:m DV:m dh', 'densidad, volumen'],
  ['EgV:ρd', 'empuje, densidad, volumen'],
  ['PFS PFA pFS pFA pPS pgh:ρdv Pgh:ρdv', 'presión, peso, densidad'],
  ['QvS QvA QVt', 'caudal, volumen'],
  ['Qpη:rLlR QPη:rLlR', 'caudal, presión, viscosidad, radio'],
  ['γh:pPρgvz', 'presión, peso específico'],
  // Circuits and fields
  ['NV:I NI NU:I', 'número, voltaje'],
  ['NV', 'normalidad, volumen'],
  ['QIt QC:VUE', 'carga, energía potencial, voltaje'],
  ['UI:RPtW', 'voltaje'],
  ['IrR:EεV Irε:V ηRr', 'fuerza electromotriz, resistencia interna'],
  ['QVI:φ', 'potencia reactiva, voltaje, corriente'],
  ['Ir Iβ Iθ Iα', 'intensidad de una onda, nivel de intensidad, radio'],
  ['Rρ:LlSA', 'resistividad'],
  ['τR:CL', 'constante de tiempo, inductancia'],
  ['eU:Wmv eV:Wmv', 'carga elemental, voltaje'],
  ['Ne:Qq', 'número, carga elemental, carga'],
  [
    'qk:FQrdEVU qK:FQrdEVU Qk:FrdEVU QK:FrdEVU Eq:FVd EQ:F EV:d EU:d',
    'constante de Coulomb, carga, campo eléctrico, energía, voltaje',
  ],
  ['μI:BFLlrRdNn', 'permeabilidad, longitud, radio, número'],
  ['μL:NSAl', 'permeabilidad, inductancia, longitud, número'],
  // Waves and optics
  ['nθπ', 'número'],
  ['nθ:αLc nα:Lc nir nL nl nh ir Ar nvc nv nc nλ', 'índice de refracción, ángulo'],
  ['nR:fPs ns:β foi', 'índice de refracción, distancia focal, radio, distancia'],
  ['fn:vL Nn', 'número'],
  ['Aω:xyvatφk', 'amplitud, número de onda'],
  ['Ak:Ex', 'amplitud'],
  // Quanta, nuclei and relativity
  ['hf:EWmvKqVen hν:EWmvKqVen hE:cλnW hλ:pmvcE', 'constante de Planck, carga elemental, voltaje, número'],
  ['λt:NAe λN:A Nt:eTτ', 'constante de desintegración, número, actividad'],
  ['γc:vmEptLβ γL γt:xv γm:vp', 'factor de Lorentz'],
  ['RA', 'radio, número másico'],
  // Motion and forces
  [
    'Iω:LEKατM Iα:τMFrR Im:rR IM:R aα:rRt Lmv:rR Lp:r',
    'momento angular, momento de inercia, momento de fuerza, aceleración angular, radio',
  ],
  ['Jα:Mτ Jω:LE', 'momento de inercia, aceleración angular, momento angular, momento de fuerza'],
  ['IFt Imv Ip', 'impulso'],
  ['mV:EPpMv Vad Vas Vax Vt:adsxDS', 'velocidad, momento lineal'],
  ['Tmg:aαθμFPN Tma:αθμFPN', 'tensión'],
  ['evt:a eat:v egt', 'espacio'],
  ['Pd Pα Pθ', 'peso'],
  ['PpRr', 'fuerza, brazo'],
  ['Rvgα:t Rvgθ:t', 'alcance'],
  ['Rv:aωgmMGTFhθα Rω:a Rg:GMh RG:MTmF', 'radio'],
  // Figures
  ['acn Rabc:S αβγ', 'ángulo, radio, longitud, distancia, proyección, superficie'],
  ['Va:bch Vr:h Vl VAh VBh Pa:bc Pb:a Pr Pl', 'volumen, perímetro, longitud, distancia'],
]

/** The quantities of each law that has all these letters. */
export const quantitiesOf = (letters: readonly string[]): string[][] =>
  quantities
    .filter(([laws]) => laws.split(' ').some((law) => isBeside(law, letters)))
    .map(([, names]) => names.split(', '))

function isBeside(law: string, letters: readonly string[]): boolean {
  const [first = ''] = law.split(':')
  return (
    [...first].every((letter) => letters.includes(letter)) &&
    letters.every((letter) => letter === 'π' || law.includes(letter))
  )
}
