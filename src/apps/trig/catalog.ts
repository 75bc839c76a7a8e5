import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

const tool = (topic: string) => toolsOn('trigonometria', topic)

export default [
  describeApp(
    'Triángulos, círculo unitario, ángulos, identidades, ecuaciones, problemas y sinusoides.',
    'seno, coseno, tangente, razones trigonométricas',
  ),
  tool('triangulos')(
    'Triángulo',
    'Resolución de triángulos',
    'LLL, LAL, LLA, ALA',
    'La pestaña Triángulo lo resuelve con tres datos, paso a paso y con el caso ambiguo.',
    'ley de senos, ley de cosenos, caso ambiguo, triángulo rectángulo, área de un triángulo',
  ),
  tool('triangulos')(
    'Triángulo',
    'Puntos notables del triángulo',
    'G, I, O, H, N',
    'Medianas, alturas, mediatrices y bisectrices, sus circunferencias y la recta de Euler.',
    'baricentro, incentro, circuncentro, ortocentro, nueve puntos',
  ),
  tool('triangulos')(
    'Aplicaciones',
    'Problemas de alturas y rumbos',
    'h = d·tan α',
    'La pestaña Aplicaciones plantea el problema, lo dibuja y comprueba la semejanza de triángulos.',
    'elevación, depresión, azimut, punto inaccesible, semejanza',
  ),
  tool('angulos')(
    'Círculo',
    'Círculo unitario',
    'P = (cos θ, sen θ)',
    'Las seis razones como segmentos, con sus valores exactos en los múltiplos de 15° y de 18°.',
    'circunferencia goniométrica, ángulos notables',
  ),
  tool('angulos')(
    'Ángulos',
    'Reducción al primer cuadrante',
    'sen 210° = −sen 30°',
    'La pestaña Ángulos da un ángulo en todas las unidades, sus coterminales y su reducción.',
    'coterminales, gradianes, DMS, pasar de grados a radianes',
  ),
  tool('funciones')(
    'Identidades',
    'Verificar una identidad',
    'sen²x + cos²x = 1',
    'La pestaña Identidades busca un contraejemplo y, si no lo hay, pide la demostración al CAS.',
    'identidades trigonométricas, ángulo doble, suma a producto',
  ),
  tool('funciones')(
    'Ecuaciones',
    'Ecuaciones trigonométricas',
    'a·f(B·x + C) + D = k',
    'La solución general y las de un intervalo, también de ecuaciones e inecuaciones libres.',
    'inecuación trigonométrica',
  ),
  tool('funciones')(
    'Sinusoide',
    'Sinusoide',
    'y = A·f(B(x − C)) + D',
    'Amplitud, periodo, desfase, rango, asíntotas y puntos clave, con un deslizador por coeficiente.',
    'amplitud, periodo, desfase, onda',
  ),
]
