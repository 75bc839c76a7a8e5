/**
 * Pairs of label and text for the two example menus of the Laplace tab: equations with their
 * conditions at t = 0, and quotients in s.
 */
export const IVP_EXAMPLES = [
  ['Oscilador con escalón', "y'' + 2y' + 5y = 5u(t-1), y(0)=1, y'(0)=0"],
  ['Un golpe en t = π', "y'' + y = delta(t-pi), y(0)=0, y'(0)=0"],
  ['Circuito RC con un pulso', "y' + y = u(t-1) - u(t-3), y(0)=0"],
  ['Resonancia', "y'' + 4y = cos(2t), y(0)=0, y'(0)=0"],
  ['Sobreamortiguado', "y'' + 3y' + 2y = e^(-t), y(0)=1, y'(0)=0"],
  ['Impulso en t = 0', "y' + y = delta(t), y(0)=0"],
] as const

/**
 * The texts are bare quotients, with no `H(s) =` before them.
 */
export const TRANSFER_EXAMPLES = [
  ['Subamortiguado', '4/(s^2 + s + 4)'],
  ['Polo doble', '1/(s^2 + 2s + 1)'],
  ['Fase no mínima', '(1 - s)/(s^2 + 3s + 2)'],
  ['Tercer orden', '1/(s^3 + 2s^2 + 3s + 1)'],
  ['Oscilador puro', '1/(s^2 + 2)'],
  ['Inestable', '(s + 2)/(s^2 - s + 4)'],
] as const
