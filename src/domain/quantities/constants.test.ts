/*
 * Checks the table of physical constants against physics instead of against a second copy of its
 * digits. A few basic values are looked up once, when the module loads, and the formulas in the
 * two records below are computed from them and from further table entries. The first test compares
 * those results with the stored values, one record by uncertainty and the other by ratio. The
 * remaining tests cover identifiers, units and text search.
 */
import { expect, test } from 'vitest'
import { findConstant, PHYSICAL_CONSTANTS, searchConstants } from './constants.ts'
import { parseUnit } from './units/unit.ts'

/**
 * An unknown id throws here while the module loads, before a test has run.
 */
const value = (id: string) => findConstant(id)!.value
/**
 * The names take their values by position, so both lists must keep the same order.
 */
const [c, h, hbar, e, k, alpha, G] = ['c', 'h', 'hbar', 'q_e', 'k_B', 'alpha_fs', 'G'].map(value) as number[]
/**
 * The electron's mass, from the Rydberg constant solved for it: R_inf = alpha²·m_e·c/(2h).
 */
const electron = (2 * h! * value('R_inf')) / (c! * alpha! ** 2)
/**
 * The atomic mass constant in kg: a relative mass times this is a mass in kg.
 */
const unit = electron / value('Ar_electron')
/**
 * Still without a mass: divided by the electron's it gives mu_B, by the proton's mu_N.
 */
const magneton = (e! * hbar!) / 2

/** What theory makes of the other constants: a mistyped digit breaks one of these. */
const relations: Record<string, number> = {
  alpha_inv: 1 / alpha!,
  epsilon_0: e! ** 2 / (2 * alpha! * h! * c!),
  mu_0: (2 * alpha! * h!) / (e! ** 2 * c!),
  Z_0: (2 * alpha! * h!) / e! ** 2,
  m_P: Math.sqrt((hbar! * c!) / G!),
  l_P: Math.sqrt((hbar! * G!) / c! ** 3),
  t_P: Math.sqrt((hbar! * G!) / c! ** 5),
  T_P: Math.sqrt((hbar! * c! ** 5) / G!) / k!,
  cR_inf: c! * value('R_inf'),
  hcR_inf: h! * c! * value('R_inf'),
  E_h: 2 * h! * c! * value('R_inf'),
  a_0: alpha! / (4 * Math.PI * value('R_inf')),
  circulation: h! / (2 * electron),
  m_e: electron,
  mc2_electron: electron * c! ** 2,
  M_electron: electron * value('N_A'),
  qm_electron: -e! / electron,
  lambda_C: h! / (electron * c!),
  lambda_C_red: hbar! / (electron * c!),
  r_electron: alpha! ** 2 * value('a_0'),
  sigma_T: ((8 * Math.PI) / 3) * value('r_electron') ** 2,
  mu_B: magneton / electron,
  mu_N: magneton / value('m_p'),
  g_electron: -2 * (1 + value('a_electron')),
  mu_electron: (value('g_electron') / 2) * value('mu_B'),
  gamma_electron: (2 * Math.abs(value('mu_electron'))) / hbar!,
  m_muon_e: value('m_muon') / electron,
  lambda_C_muon: h! / (value('m_muon') * c!),
  g_muon: -2 * (1 + value('a_muon')),
  mu_muon: ((value('g_muon') / 2) * magneton) / value('m_muon'),
  m_tau_e: value('m_tau') / electron,
  lambda_C_tau: h! / (value('m_tau') * c!),
  m_p: value('Ar_proton') * unit,
  mc2_proton: value('m_p') * c! ** 2,
  m_p_e: value('Ar_proton') / value('Ar_electron'),
  qm_proton: e! / value('m_p'),
  lambda_C_proton: h! / (value('m_p') * c!),
  mu_proton: (value('g_proton') / 2) * value('mu_N'),
  gamma_proton: (2 * value('mu_proton')) / hbar!,
  m_n: value('Ar_neutron') * unit,
  mc2_neutron: value('m_n') * c! ** 2,
  m_n_e: value('Ar_neutron') / value('Ar_electron'),
  m_n_p: value('Ar_neutron') / value('Ar_proton'),
  dm_n_p: (value('Ar_neutron') - value('Ar_proton')) * unit,
  lambda_C_neutron: h! / (value('m_n') * c!),
  mu_neutron: (value('g_neutron') / 2) * value('mu_N'),
  gamma_neutron: (2 * Math.abs(value('mu_neutron'))) / hbar!,
  m_deuteron: value('Ar_deuteron') * unit,
  mu_deuteron: value('g_deuteron') * value('mu_N'),
  m_triton: value('Ar_triton') * unit,
  m_helion: value('Ar_helion') * unit,
  m_alpha: value('Ar_alpha') * unit,
  m_u: unit,
  mc2_u: unit * c! ** 2,
  M_u: unit * value('N_A'),
  M_C12: 12 * unit * value('N_A'),
  t_au: hbar! / value('E_h'),
  v_au: alpha! * c!,
  F_au: value('E_h') / value('a_0'),
  E_au: value('E_h') / (e! * value('a_0')),
  m_W_Z: Math.sqrt(1 - value('sin2_W')),
}

/** Exact constants, from SciPy's constants and their definitions. */
const exact: Record<string, number> = {
  Phi_0: h! / (2 * e!),
  G_0: (2 * e! ** 2) / h!,
  K_J: (2 * e!) / h!,
  R_K: h! / e! ** 2,
  R: value('N_A') * k!,
  Faraday: value('N_A') * e!,
  sigma_SB: (2 * Math.PI ** 5 * k! ** 4) / (15 * h! ** 3 * c! ** 2),
  V_m_atm: (value('R') * 273.15) / 101325,
  Loschmidt_bar: 1e5 / (k! * 273.15),
  c_1rad: 2 * Math.PI * h! * c! ** 2,
  c_2rad: (h! * c!) / k!,
  b_Wien: 2.8977719551851727e-3,
  b_Wien_f: 58789257576.46825,
}

test('the constants agree with each other within their uncertainty', () => {
  const off = Object.entries(relations).filter(([id, expected]) => {
    const { value, uncertainty } = findConstant(id)!
    // Negated so that NaN counts as off, too. An uncertainty of 2e-10 allows a difference below
    // 7e-11.
    return !(Math.abs(expected - value) < 0.35 * uncertainty)
  })
  expect(off).toEqual([])
  // With an uncertainty of 0 the strict comparison above could never hold. The ratio makes the
  // limit of 5e-15 relative, whether a value is near 1e-8 or 1e10.
  for (const [id, expected] of Object.entries(exact)) expect(value(id) / expected).toBeCloseTo(1, 14)
})

test('115 constants in coherent SI units, under names that leave e, i, pi, phi and tau free', () => {
  // Together with the 115 rows that the empty search returns below, this shows that no id occurs
  // twice.
  expect(new Set(PHYSICAL_CONSTANTS.map(({ id }) => id)).size).toBe(115)
  // A prefixed unit such as kJ has the factor 1000 and would be listed here.
  expect(PHYSICAL_CONSTANTS.filter(({ unit }) => Math.abs(parseUnit(unit).factor - 1) > 1e-12)).toEqual([])
  // Lookup respects letter case: c and k_B are found, C and K_b are not.
  expect(['e', 'i', 'pi', 'phi', 'tau', 'C', 'K_b'].filter(findConstant)).toEqual([])
})

test('search by name, identifier and symbol', () => {
  const ids = (query: string) => searchConstants(query).map(({ id }) => id)
  expect(ids('PLANCK')).toContain('h')
  // Unlike lookup, search ignores case, yet it must find this one constant alone.
  expect(ids('k_b')).toEqual(['k_B'])
  expect(ids('gravitacion')).toEqual(['G'])
  expect(ids('Electrón masa ')).toContain('m_e')
  expect(ids('')).toHaveLength(115)
})
