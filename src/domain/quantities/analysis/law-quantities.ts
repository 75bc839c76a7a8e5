/**
 * What letters mean beside each other where that is not what they usually mean, the likeliest first. Before a colon are letters
 * that have to be there, behind it those that may be. Of several laws the first that makes a formula homogeneous holds.
 */
const quantities: readonly (readonly [laws: string, quantities: string])[] = [
  // A letter alone says nothing of its law.
  ['P V Q T', ''],
  ['P V Q T', 'presión, volumen, carga, temperatura'],
  // Gases
  [
    'PV:ΠTc PVT:nRc PVn:RT pV:nRTc VT:nR PT:nR pT:nR Vn',
    'presión, volumen, temperatura, constante de los gases, constante',
  ],
  ['γVT γVp γWT:nR', 'coeficiente adiabático, presión, volumen, temperatura, constante de los gases'],
  ['RTM:PpVmρdvγ', 'presión, volumen, temperatura, constante de los gases, masa molar, densidad'],
  ['RT:PpV', 'presión, volumen molar, temperatura, constante de los gases'],
  ['kPT kpT', 'presión, temperatura, constante'],
  ['kT:PpVNnE', 'presión, volumen, temperatura, constante de Boltzmann, número'],
  // Heat
  ['SnR:V', 'entropía, volumen, constante de los gases'],
  ['WpV WPV WnT:RV', 'presión, volumen, temperatura, constante de los gases'],
  [
    'UQ:WPpV UT:mcCnRQV UpV:HQ UPV:HQ',
    'energía interna, entalpía, presión, volumen, temperatura, constante de los gases, calor específico, calor molar',
  ],
  [
    'QT:mcCnLSWη Qmc:t QmL mT:cLS mCT:LS ηT:QW eT',
    'temperatura, calor específico, calor molar, capacidad calorífica, calor latente, entropía',
  ],
  [
    'QkT:ALdetS QλT:ALdetS',
    'calor, flujo de calor, conductividad térmica, tiempo, temperatura, superficie, espacio',
  ],
  ['αT:LlR αt:LlR βT:VS γT:V', 'temperatura, volumen, coeficiente de dilatación'],
  ['αρ:tT', 'resistividad, temperatura, coeficiente de dilatación'],
  ['λT', 'longitud de onda, temperatura'],
  // Chemistry
  ['CV:n cV:n', 'concentración, volumen'],
  ['MV:n', 'molaridad, volumen'],
  ['nmM', 'masa molar'],
  ['PX Px', 'presión, fracción molar'],
  ['FRT:EnQ', 'fuerza electromotriz, temperatura, constante de los gases, constante de Faraday, número'],
  // Liquids
  ['ρV:mM dV:m DV:m dh', 'densidad, volumen'],
  ['EgV:ρd', 'empuje, densidad, volumen'],
  ['PFS PFA pFS pFA pPS pgh:ρdv Pgh:ρdv', 'presión, peso, densidad'],
  ['QvS QvA QVt', 'caudal, volumen'],
  // Circuits and fields
  ['NV:I NI NU:I', 'número, voltaje'],
  ['NV', 'normalidad, volumen'],
  ['QIt QC:VUE', 'carga, energía potencial, voltaje'],
  ['UI:RPtW', 'voltaje'],
  ['IrR:EεV Irε:V ηRr', 'fuerza electromotriz, resistencia interna'],
  ['Ir Iβ', 'intensidad de una onda, nivel de intensidad, radio'],
  ['Rρ:LlSA', 'resistividad'],
  ['τR:CL', 'constante de tiempo, inductancia'],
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
  ['nR:fPs foi', 'índice de refracción, distancia focal, radio, distancia'],
  ['fn:vL Nn', 'número'],
  ['Aω:xyvatφk', 'amplitud, número de onda'],
  ['Ak:Ex', 'amplitud'],
  // Quanta, nuclei and relativity
  ['hf:EWmvKqVen hν:EWmvKqVen hE:cλnW hλ:pmvcE', 'constante de Planck, número'],
  ['λt:NAe λN:A Nt:eTτ', 'constante de desintegración, número, actividad'],
  ['γc:vmEptLβ', 'factor de Lorentz'],
  ['RA', 'radio, número másico'],
  // Motion and forces
  [
    'Iω:LEKατM Iα:τMFrR Im:rR IM:R aα:rRt Lmv:rR Lp:r',
    'momento angular, momento de inercia, momento de fuerza, aceleración angular, radio',
  ],
  ['IFt Imv Ip', 'impulso'],
  ['mV:EPpMv Vad Vas Vax Vt:adsxDS', 'velocidad, momento lineal'],
  ['Tmg:aαθμFPN Tma:αθμFPN', 'tensión'],
  ['Pd', 'peso'],
  ['PpRr', 'fuerza, brazo'],
  ['Rvgα:t Rvgθ:t', 'alcance'],
  ['Rv:aωgmMGTFhθα Rω:a Rg:GMh RG:MTmF', 'radio'],
  // Figures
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
