/** Where the parts of each circuit stand. Paths are written as "x,y x,y"; see `Sheet` for how a part gets into one. */
import type { ConfigId } from '../../../../domain/physics/op-amp/configurations.ts'

export interface Sheet {
  /**
   * Draws a line and nothing more: no current moves along it. A stretch whose current is to be
   * shown belongs in `branch`.
   */
  wire(path: string): void
  /** A path in the direction of its current, with the part on the stretch marked "~" (labelled above) or "_" (below). */
  branch(key: string, path: string): void
  junctions(points: string): void
  ground(point: string): void
  /**
   * A number is the place of the input among the active ones. Its symbol brings its own probe,
   * `u0`, `u1` and so on, so the layouts place none for inputs. `Vref` gets no probe. The layouts
   * start the wire 16 to the right of the point: a source at 56 feeds from 72.
   */
  source(input: number | 'Vref', point: string): void
  /**
   * The point is the middle of the left edge. The inputs lie 22 above and below it and the output
   * 84 to the right: `260,170` has inputs at 260,148 and 260,192 and its output at 344,170. Minus
   * is on top unless `plusAbove` is set. The wires repeat these numbers by hand, so they have to
   * move with the symbol.
   */
  opAmp(point: string, options?: { plusAbove?: boolean; name?: string }): void
  /** `offset` is where its label stands from it. */
  probe(channel: string, point: string, offset?: string): void
  terminal(point: string, label?: string): void
}

/** A drawing starts at x = 0, and at y = 0 unless it says otherwise. */
type Size = [right: number, bottom: number, top?: number]

/**
 * The second argument picks the variant, and each circuit that uses it names it after what true
 * means there, such as a third input or a floating load. The size returned sets the frame, so a
 * part moved beyond it needs a larger one.
 */
export const LAYOUTS: Record<ConfigId, (sheet: Sheet, other: boolean) => Size> = {
  inversor: (sheet) => inverting(sheet, ['R1'], ['R2']),
  integrador: (sheet) => inverting(sheet, ['R'], ['C', 'Rf']),
  derivador: (sheet) => inverting(sheet, ['C', 'Rs'], ['R']),
  transimpedancia: (sheet) => inverting(sheet, [], ['Rf']),
  log: (sheet) => inverting(sheet, ['R'], ['D']),
  antilog: (sheet) => inverting(sheet, ['D'], ['R']),
  seguidor(sheet) {
    // Ties the output straight back to the minus input at 260,108. `fedAtPlus` adds the dot at
    // 390,130 where this wire leaves the output.
    sheet.wire('390,130 390,50 220,50 220,108 260,108')
    return fedAtPlus(sheet)
  },
  noinversor(sheet) {
    // The current counts as positive from the output through R2 to the node at 220,108, and on
    // through R1 to ground. Turning a path round would turn the current shown on it.
    sheet.branch('R2', '344,130 390,130 390,50 ~220,50 220,108')
    sheet.branch('R1', '220,108 ~120,108')
    sheet.ground('120,108')
    sheet.wire('220,108 260,108')
    sheet.junctions('220,108')
    return fedAtPlus(sheet)
  },
  sumador(sheet, three) {
    for (const k of three ? [0, 1, 2] : [0, 1]) {
      // Rows stand at 56, 148 and 240 and all end at the node 200,148. The third row is why the
      // frame grows from 235 to 280.
      const y = 56 + 92 * k
      sheet.source(k, `56,${y}`)
      sheet.branch(`R${k + 1}`, `72,${y} ~200,${y} 200,148`)
    }
    sheet.junctions('200,148')
    sheet.wire('200,148 220,148')
    inverter(sheet, ['Rf'])
    return [490, three ? 280 : 235]
  },
  restador(sheet) {
    sheet.source(0, '56,100')
    sheet.source(1, '56,196')
    sheet.opAmp('260,150')
    sheet.branch('R1', '72,100 ~220,100')
    sheet.branch('R2', '220,100 220,56 ~390,56 390,150 344,150')
    sheet.branch('R3', '72,196 ~220,196')
    sheet.branch('R4', '220,196 220,236 _350,236')
    sheet.ground('350,236')
    sheet.wire('220,100 220,128 260,128')
    sheet.wire('220,196 220,172 260,172')
    sheet.junctions('220,100 220,196 390,150')
    output(sheet, 390, 450, 150)
    return [490, 285]
  },
  instrumentacion(sheet) {
    sheet.source(0, '56,58')
    sheet.source(1, '56,312')
    sheet.wire('72,58 130,58')
    sheet.wire('72,312 130,312')
    // Plus is on top here and below in A₂, which mirrors the two halves: each source runs level
    // into a plus input, at 58 and at 312, and both minus inputs face RG in the middle.
    sheet.opAmp('130,80', { plusAbove: true, name: 'A₁' })
    sheet.opAmp('130,290', { name: 'A₂' })
    sheet.opAmp('370,185', { name: 'A₃' })
    // The schematic strips a final a or b to find the value, so `Ra` and `Rb` both edit `R`, and
    // `R2a` and `R2b` both edit `R2`. The current is still looked up by the full key.
    sheet.branch('Ra', '214,80 240,80 240,140 _110,140')
    sheet.branch('RG', '110,140 _110,230')
    sheet.branch('Rb', '110,230 ~240,230 240,290 214,290')
    sheet.wire('110,140 110,102 130,102')
    sheet.wire('110,230 110,268 130,268')
    sheet.branch('R2a', '240,80 ~345,80')
    sheet.branch('R3a', '345,80 ~475,80 475,185 454,185')
    sheet.branch('R2b', '240,290 _345,290')
    sheet.branch('R3b', '345,290 _465,290')
    sheet.ground('465,290')
    sheet.wire('345,80 345,163 370,163')
    sheet.wire('345,290 345,207 370,207')
    sheet.junctions('240,80 240,290 110,140 110,230 345,80 345,290 475,185')
    sheet.probe('y1', '240,80', '-8,-34')
    sheet.probe('y2', '240,290', '-8,22')
    output(sheet, 475, 520, 185)
    return [560, 355]
  },
  comparador(sheet) {
    sheet.source(0, '56,68')
    sheet.source('Vref', '150,140')
    sheet.opAmp('260,90', { plusAbove: true })
    sheet.wire('72,68 260,68')
    sheet.wire('166,140 220,140 220,112 260,112')
    output(sheet, 344, 450, 90)
    return [490, 205]
  },
  schmitt(sheet, alone) {
    sheet.source(0, '56,58')
    sheet.source('Vref', '56,160')
    sheet.opAmp('260,80')
    // The input enters at minus, while R2 brings the output back to the plus node at 220,160, so
    // the feedback is positive. R1 ties that node to Vref.
    sheet.wire('72,58 260,58')
    sheet.branch('R2', '344,80 390,80 390,160 _220,160')
    sheet.branch('R1', '220,160 ~72,160')
    sheet.wire('220,160 220,102 260,102')
    sheet.junctions('220,160 390,80')
    output(sheet, 390, 450, 80)
    if (alone) return [490, 222]
    // This op-amp stands apart from the trigger above: its inputs are joined to the rest by the
    // names on their terminals, `V_i` at minus and `centro` at plus.
    sheet.opAmp('260,262', { name: 'comp' })
    sheet.wire('210,240 260,240')
    sheet.wire('210,284 260,284')
    sheet.terminal('210,240', 'V_i')
    sheet.terminal('210,284', 'centro')
    sheet.wire('344,262 450,262')
    sheet.terminal('450,262')
    sheet.probe('comp', '450,262')
    return [490, 320]
  },
  howland(sheet, floating) {
    // A floating load takes the place of the feedback part in an inverting stage. `vo` moves to
    // 390,96, the right end of RL, because `y` has the usual place at the terminal; `vL` marks the
    // left end.
    if (floating) {
      sheet.probe('vL', '220,96', '-4,-32')
      sheet.probe('y', '450,170')
      return inverting(sheet, ['R1'], ['RL'], '390,96')
    }
    sheet.source(0, '56,216')
    sheet.opAmp('260,130')
    sheet.branch('R2', '344,130 390,130 390,48 ~220,48 220,108')
    sheet.branch('R1', '220,108 ~120,108')
    sheet.branch('R3', '72,216 ~220,216')
    sheet.branch('R4', '390,130 390,216 _220,216')
    sheet.branch('RL', '220,216 220,280 _370,280')
    sheet.ground('120,108')
    sheet.ground('370,280')
    sheet.wire('220,108 260,108')
    sheet.wire('220,216 220,152 260,152')
    sheet.junctions('220,108 220,216 390,130')
    sheet.probe('y', '390,130', '44,-8')
    sheet.probe('vL', '220,250', '-44,-6')
    sheet.probe('vo', '355,280', '64,-8')
    return [490, 325]
  },
  rectificador: (sheet, full) => (full ? fullWave(sheet) : halfWave(sheet)),
}

/** Parts in series into the inverting node, and parts in parallel back from the output. */
function inverting(sheet: Sheet, inputs: string[], feedback: string[], outputProbe?: string): Size {
  sheet.source(0, '56,148')
  // Without an input part the path has no mark, so it is a bare wire that still shows a current.
  // It borrows the key of the feedback part.
  if (!inputs.length) sheet.branch(feedback[0]!, '72,148 220,148')
  // Shares the 148 between the source at 72 and the node at 220. Two parts get 74 each, 72 to 146
  // and 146 to 220, with the first labelled below and the second above to keep the labels apart.
  // With no part the quotient is infinite, but the loop does not run.
  const stretch = 148 / inputs.length
  for (const [k, key] of inputs.entries())
    sheet.branch(
      key,
      `${72 + k * stretch},148 ${inputs.length > 1 && !k ? '_' : '~'}${72 + (k + 1) * stretch},148`,
    )
  inverter(sheet, feedback, outputProbe)
  // A second feedback part runs at y = 28, above the first at 96, so the frame has to start
  // higher.
  return [490, 235, feedback.length > 1 ? -20 : 46]
}

/** What follows the inverting node at 220,148. */
function inverter(sheet: Sheet, [first, second]: string[], outputProbe?: string) {
  groundedOpAmp(sheet, 260, 170)
  sheet.wire('220,148 260,148')
  sheet.branch(first!, '220,148 220,96 ~390,96 390,170 344,170')
  if (second) sheet.branch(second, '220,96 220,28 ~390,28 390,96')
  sheet.junctions(`220,148 390,170${second ? ' 220,96 390,96' : ''}`)
  output(sheet, 390, 450, 170, outputProbe)
}

/**
 * The caller draws the feedback: it has to reach the output at 390,130, where the dot is set here,
 * and the minus input at 260,108.
 */
function fedAtPlus(sheet: Sheet): Size {
  sheet.source(0, '56,152')
  sheet.wire('72,152 260,152')
  sheet.opAmp('260,130')
  sheet.junctions('390,130')
  output(sheet, 344, 450, 130)
  return [490, 200]
}

function halfWave(sheet: Sheet): Size {
  sheet.source(0, '56,148')
  groundedOpAmp(sheet, 240, 170)
  sheet.branch('R1', '72,148 ~200,148')
  sheet.wire('200,148 240,148')
  sheet.branch('D1', '200,148 200,98 ~350,98 350,170 324,170')
  sheet.branch('D2', '350,170 ~430,170')
  sheet.branch('R2', '430,170 430,44 ~200,44 200,98')
  sheet.junctions('200,148 200,98 350,170 430,170')
  // `y` is the op-amp's own output, ahead of D2; `vo` is taken behind the diode, at 430.
  sheet.probe('y', '350,170', '10,26')
  output(sheet, 430, 475, 170)
  return [515, 235]
}

function fullWave(sheet: Sheet): Size {
  sheet.source(0, '56,128')
  groundedOpAmp(sheet, 200, 150, 'A₁')
  groundedOpAmp(sheet, 480, 172, 'A₂')
  sheet.branch('R1', '72,128 88,128 ~172,128')
  sheet.wire('172,128 200,128')
  sheet.branch('D1', '284,150 300,150 300,88 ~172,88 172,128')
  sheet.branch('D2', '360,150 ~300,150')
  sheet.branch('R2', '360,150 360,40 ~172,40 172,88')
  sheet.branch('R4', '360,150 ~436,150')
  // Carries the input round A₁ to the summing node of A₂ at 436,150, where R4 brings in the half
  // wave. The schematic shows R4 as half of R, so the half wave weighs twice as much as the input.
  sheet.branch('R5', '88,128 88,252 ~436,252 436,150')
  sheet.wire('436,150 480,150')
  sheet.branch('Rf', '436,150 436,96 ~576,96 576,172 564,172')
  sheet.junctions('88,128 172,128 172,88 300,150 360,150 436,150 576,172')
  sheet.probe('y', '300,150', '14,26')
  output(sheet, 576, 612, 172)
  return [650, 275, -8]
}

function groundedOpAmp(sheet: Sheet, x: number, y: number, name?: string) {
  sheet.opAmp(`${x},${y}`, { name })
  // From the plus input 22 to the left and 10 down: for 260,170 that is 260,192 to 238,192 to
  // 238,202.
  sheet.wire(`${x},${y + 22} ${x - 22},${y + 22} ${x - 22},${y + 32}`)
  sheet.ground(`${x - 22},${y + 32}`)
}

function output(sheet: Sheet, from: number, to: number, y: number, probe = `${to},${y}`) {
  sheet.wire(`${from},${y} ${to},${y}`)
  sheet.terminal(`${to},${y}`)
  sheet.probe('vo', probe)
}
