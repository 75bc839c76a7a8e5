/** The programmes that the model tab offers. The first is the one that the app starts with. */
export const MODEL_EXAMPLES = [
  ['Producción (máximo con ≤)', 'max z = 3x + 5y; x <= 4; 2y <= 12; 3x + 2y <= 18'],
  ['Dieta (mínimo con ≥)', 'min z = 0.3x + 0.9y; x + y >= 800; 0.21x - 0.3y <= 0; 0.03x - 0.01y >= 0'],
  ['Con una igualdad', 'min z = 4x1 + x2; 3x1 + x2 = 3; 4x1 + 3x2 >= 6; x1 + 2x2 <= 4'],
  ['Variable libre', 'max z = -x + 4y; -3x + y <= 6; x + 2y <= 4; libre x'],
  ['Óptimos múltiples', 'max z = 2x + 4y; x + 2y <= 5; x + y <= 4'],
  ['Degenerado', 'max z = 3x + 9y; x + 4y <= 8; x + 2y <= 4'],
  ['No acotado', 'max z = 2x + y; x - y <= 10; 2x <= 40'],
  ['Infactible', 'max z = 3x + 2y; 2x + y <= 2; 3x + 4y >= 12'],
  [
    'Para el simplex dual',
    'min z = 3x1 + 2x2 + x3; 3x1 + x2 + x3 >= 3; -3x1 + 3x2 + x3 >= 6; x1 + x2 + x3 <= 3',
  ],
  ['Entero', 'max z = 5x + 4y; x + y <= 5; 10x + 6y <= 45; entera x, y'],
  [
    'Binario (mochila)',
    'max z = 8x1 + 11x2 + 6x3 + 4x4; 5x1 + 7x2 + 4x3 + 3x4 <= 14; binaria x1, x2, x3, x4',
  ],
].map(([label, text]) => [label!, text!.replaceAll('; ', '\n')] as const)
