/*
 * Holds the help text of the app as plain data: a summary, tips and keyboard shortcuts. Nothing
 * links the tips to the code they describe, so a change in how input is read or how a tab answers
 * has to be carried over here by hand.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * A shortcut is a pair, key first and effect second; `satisfies` checks the shape and keeps the
 * literal types.
 */
export default {
  summary:
    'Funciones de dos y tres variables: derivadas parciales, extremos libres y condicionados, integrales múltiples y límites, en números y en forma exacta.',
  tips: [
    'Una función puede tener sus propias letras: V(r, h) = πr²h, 10K^0,5·L^0,5. La respuesta dice en qué orden van las de un punto.',
    'Los puntos y las cajas son listas: 1, pi/2. Con coma decimal, separa con punto y coma: 1,5; 2. Los ángulos van en radianes; log es decimal y ln, natural.',
    'La búsqueda numérica de puntos críticos parte de la caja y puede dejarse alguno: compárala con la forma exacta.',
    'En una integral, los límites de cada variable solo pueden usar las de fuera. El jacobiano se añade solo. Escribe θ, φ, ρ o theta, phi, rho; φ se mide desde el eje z.',
    'Que todas las trayectorias coincidan no demuestra que un límite exista. El análisis exacto solo dice «existe» cuando tiene una demostración.',
  ],
  shortcuts: [
    ['enter', 'Calcula.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['▲ ▼', 'Recorren los campos y los resultados.'],
    ['menu', 'Ejemplos, tipo de integral y Ver en 3D.'],
  ],
} satisfies AppHelp
