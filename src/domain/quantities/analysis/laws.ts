/**
 * Letters that stand together in a law, or in those of one problem: there each means what the tables say of it. Before a colon
 * are those that have to be there: M is a mass beside G, and may be anything in M = m·v.
 */
const laws = [
  'xsedhrRlLvuatgθαβ Vatdsx yhvtgxθα vωrRTfaαθφtglL', // motion
  'FmaμNgTPvtrRxsdkωpIθαβφ EKWUmvghaxsdkFPtpωrRθα EKLIωατmrR', // forces and energy
  'TfωkmlLgAvat xA:ωvaftφkTm vλfνTc', // oscillations and waves
  'GM:FgmrRdhvTEUWωa Gm:FrRdgvEU',
  'dρDmV DMV PpFSA Ppρdgh EdρVgh QSAvVt', // liquids
  'VIRεrEU PVIREWt QqIt QIRt CQqV ECVQU CεSAd RρLlSA τRCL', // circuits
  'FKkQqrdEV FqE EUVd WEqV FqvBIlLrRm', // charges
  'Ehfνcλp λhpmv EmcpvF NλtATτ', // quanta and nuclei
  'PpVnRT RT:PpVmMρd QmcTCL LlαT VγβT ηWQT UQWPV', // gases and heat
  'nmMNV cCnVm',
]
  .join(' ')
  .split(' ')
  .map((law) => law.split(':'))

/** Letters that may all measure figures, as those of P = x1·x2, say more only together. */
const OF_FIGURES = 'PVASabdhlLrRsxyz'
const figures = ['AabhdlLrRSp', 'ADd', 'PabrRlL', 'Vabhrl', 'VARhL', 'PVR', 'Vad']

/** Whether the letters are those of one law. */
export const isOneLaw = (letters: readonly string[]): boolean =>
  letters.every((letter) => OF_FIGURES.includes(letter))
    ? figures.some((figure) => letters.every((letter) => figure.includes(letter)))
    : laws.some(
        ([first = '', others = '']) =>
          letters.every((letter) => (first + others).includes(letter)) &&
          (!others || [...first].every((letter) => letters.includes(letter))),
      )
