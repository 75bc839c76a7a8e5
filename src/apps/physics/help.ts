/*
 * Holds the help of the physics app: a summary, tips and keys. After a general tip about the
 * animation comes one for each tab, taken from its `about.ts` and headed by its title, in the
 * order of `ABOUT_TABS`.
 */
import type { AppHelp } from '../../shell/panels/help.ts'
import { ABOUT_TABS } from './about.ts'

export default {
  summary:
    'Un laboratorio con un experimento en cada pestaña: cambia los datos, mira qué ocurre y sigue la solución paso a paso. La última pestaña reúne constantes y propiedades de materiales.',
  tips: [
    'Una animación se detiene cuando sales de su pestaña. «velocidad» la pone a cámara lenta o la acelera.',
    ...ABOUT_TABS.map(({ title, file }) => `${title}: ${file.tip}`),
  ],
  shortcuts: [
    ['enter', 'Inicia o pausa la animación.'],
    ['▲ ▼', 'Recorre los controles y el resultado.'],
    ['◀ ▶', 'Mueve un deslizador o cambia una opción.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['menu', 'Pestañas y ejemplos.'],
  ],
} satisfies AppHelp
