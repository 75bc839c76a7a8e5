/*
 * Writes out the calculation of the field, force and potential at P as a list of titled LaTeX
 * steps. The numbers come from the probe and are only formatted here, apart from the energy q₀V,
 * which is multiplied on the spot. The first charges are worked one by one, and the closing steps
 * give the totals over all of them.
 */
import {
  formatTexNumber as n,
  formatTexOperand as o,
} from '../../../../domain/physics/electricity/electric-values.ts'
import { coulombK } from '../../../../domain/physics/electricity/electrostatics.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex } from '../../kit/format.ts'
import { chargeName, formatCharge, type Probe, type Settings } from './settings.ts'

/**
 * Needs a defined field, with at least one charge and none at P, because the formulas shown divide
 * by r.
 */
export function coulombSteps({ list, test, unit }: Settings, { field, force }: Probe): StepRecord[] {
  // With eight charges, six are written out and the sum ends in dots.
  const told = field.parts.slice(0, MOST_TOLD)
  const hasMore = list.length > MOST_TOLD
  // E_k is a size, so the sign of q goes in front of the vector. For a negative charge at (2, 0)
  // and P at the origin, Δx is -2 and r is 2: -E·(-2/2) = +E, which points to the charge.
  const ofCharge = told.map(({ dx, dy, r, E, Ex, Ey }, at): StepRecord => {
    const [{ q }, name, k] = [list[at]!, chargeName(at), at + 1]
    return {
      title: `Carga ${name} = ${formatCharge(q, unit)}:`,
      latex: alignedLatex(
        `r_${k} &= \\sqrt{${o(dx)}^2 + ${o(dy)}^2} = ${n(r)}\\ \\mathrm{m}`,
        `E_${k} &= k\\frac{|q_${k}|}{r_${k}^2} = \\frac{(${n(coulombK)})(${n(Math.abs(q))})}{(${n(r)})^2}`,
        `&= ${n(E)}${N_C}`,
        `\\vec E_${k} &= ${q < 0 ? '-' : ''}E_${k}\\frac{(${n(dx)};\\ ${n(dy)})}{${n(r)}}`,
        `&= (${n(Ex)};\\ ${n(Ey)})${N_C}`,
      ),
      why:
        q > 0
          ? `Se aleja de ${name} (positiva). Δx y Δy van de ${name} a P, en metros.`
          : `Apunta hacia ${name} (negativa): de ahí el signo menos.`,
    }
  })
  // The terms are those of the charges told, but the result is the component of the whole field.
  // With more than six charges the written terms need not add up to it.
  const sum = (axis: 'x' | 'y') => [
    `E_${axis} &= \\sum E_{i${axis}} = ${told.map((part) => o(part[`E${axis}`])).join(' + ')}${hasMore ? ' + \\cdots' : ''}`,
    `&= ${n(field[`E${axis}`])}${N_C}`,
  ]
  // Shared by both endings of the modulus step. For a zero field the angle is left out, as there
  // is no direction to give.
  const modulus = '|\\vec E| &= \\sqrt{E_x^2 + E_y^2}'
  return [
    {
      title: 'Ley de Coulomb para cada carga:',
      latex: alignedLatex(
        '\\vec E_i &= k\\frac{q_i}{r_i^2}\\,\\hat r_i',
        `k &= ${n(coulombK, 11)}\\ \\mathrm{N\\,m^2/C^2}`,
      ),
      why: 'r̂ᵢ es el vector unitario que va de la carga qᵢ al punto P: el campo se aleja de las cargas positivas y apunta hacia las negativas.',
    },
    ...ofCharge,
    {
      title: 'Superposición: se suman las componentes.',
      latex: alignedLatex(...sum('x'), ...sum('y')),
      why: hasMore
        ? 'Las cargas de la 7 en adelante se calculan igual; sus valores están en la tabla.'
        : 'El campo es un vector: se suman las x con las x y las y con las y, nunca los módulos.',
    },
    {
      title: 'Módulo y dirección del campo resultante:',
      latex: field.zero
        ? alignedLatex(`${modulus} \\approx 0${N_C}`)
        : alignedLatex(
            `${modulus} = ${n(field.E)}${N_C}`,
            `\\theta &= \\operatorname{atan2}(E_y, E_x) = ${n(Number(field.angle.toFixed(2)), 5)}^{\\circ}`,
          ),
    },
    {
      title: 'Fuerza sobre la carga de prueba:',
      latex: alignedLatex(
        '\\vec F &= q_0\\vec E \\Rightarrow |\\vec F| = |q_0||\\vec E|',
        `|\\vec F| &= (${n(Math.abs(test.q))})(${n(field.E)}) = ${n(force.F)}\\ \\mathrm{N}`,
      ),
      why:
        test.q > 0
          ? 'q₀ > 0: la fuerza tiene la dirección del campo.'
          : 'q₀ < 0: la fuerza es opuesta al campo.',
    },
    {
      title: 'Potencial en P (escalar: se suman con su signo):',
      latex: alignedLatex(
        `V_P &= \\sum k\\frac{q_i}{r_i} = ${n(field.V)}\\ \\mathrm{V}`,
        `U &= q_0V_P = ${n(test.q * field.V)}\\ \\mathrm{J}`,
      ),
    },
  ]
}

/**
 * The text about charges from the 7th onwards relies on this being 6, so the two must change
 * together.
 */
const MOST_TOLD = 6
/**
 * Starts with a space in LaTeX, so it is joined directly to the number.
 */
const N_C = '\\ \\mathrm{N/C}'
