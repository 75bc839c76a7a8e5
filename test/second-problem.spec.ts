// The second problem in a form is answered as if it were the first. What is left in the fields was typed for another one.
import { DESKTOP, expect, test } from './app.ts'

// Set outside the tests, so it holds for those made from the table and for the two written out at
// the end.
test.use(DESKTOP)

/**
 * What one round types, and how the answer to it must begin. The keys are labels of fields. A
 * field that is not named is not touched, so it still holds what an earlier round or the example
 * left there, and '' empties one on purpose. The answer tells which old values count, as in «Con n
 * = 100, p₀ = 0,5 y α = 0,01.», so an entry fails when that sentence names one too many or one too
 * few.
 */
type Problem = [fields: Record<string, string>, answer: string]

/**
 * The table uses these long labels as computed keys, and they are matched whole, so they must
 * agree with the form to the letter. What is typed here has the three parts the label names: «6
 * 2000 cuota» is period 6, amount 2000 and the choice «cuota».
 */
const ABONOS = 'Abonos extraordinarios (uno por línea: periodo monto plazo|cuota)'
/**
 * The units are added up before they are set against the estimated total. In the second
 * depreciation problem 1000 and 2000 make 3000 of 4000, and 3000/4000 of the cost of 8000 is the
 * 6000.00 in its answer.
 */
const UNITS = 'Unidades por periodo (separadas por espacios)'
/**
 * Rows are parted by line breaks in the table and by semicolons in the test that deletes them. For
 * the first transport problem the best plan sends 20 at 8, 5 at 5 and 25 at 9, which is 160 + 25 +
 * 225 = 410. For the second, the cheapest sends 10 at 4, 2 at 6 and 8 at 3, which is 76. Supplies
 * left from the first problem could not give that.
 */
const COSTS = 'Costos cᵢⱼ (una fila por origen)'
/**
 * The first problem of its form writes this field last and the second writes it first. Both
 * answers must name the number of their own round, 5000 and then 4000, so the order of writing may
 * not decide whether it counts.
 */
const TOTAL = 'Total de unidades estimado'

/** Both answers begin with the optional values that count. A tab may stand in another: Química > pH. */
const FORMS: [app: string, tab: string, first: Problem, second: Problem, ...further: Problem[]][] = [
  [
    'trig',
    'Triángulo',
    [{ 'lado a': '9', 'lado b': '12', 'lado c': '15' }, 'Área = 54'],
    [{ 'lado b': '8', 'lado c': '5', 'ángulo A': '120' }, 'Área ≈ 17.320508'],
  ],
  // What is written for the first time after an answer begins the next problem, too.
  [
    'trig',
    'Triángulo',
    [{ 'ángulo A': '30', 'ángulo B': '45', 'lado c': '5' }, 'Área ≈ 4.575318'],
    [{ 'lado a': '7' }, 'Con lado c = 5 y ángulo B = 45. Ya sin ángulo A = 30.Área ≈ 12.374369'],
    [{ 'lado c': '5', 'ángulo C': '150' }, 'Con lado a = 7.Sin solución'],
  ],
  [
    'trig',
    'Ecuaciones',
    [
      { f: 'cos', 'a =': '2', 'B =': '3', 'D =': '1', '= k': '0' },
      'Con a = 2, B = 3 y D = 1.Solución general',
    ],
    [{ f: 'sin', '= k': '1/2' }, 'Solución general'],
  ],
  [
    'trig',
    'Aplicaciones',
    [{ 'Distancia d': '20', 'Elevación (°)': '35', 'Altura de ojos': '1,6' }, 'Con altura de ojos 1,6.'],
    // Whoever corrects an angle has the same eyes.
    [{ 'Distancia d': '30', 'Elevación (°)': '45' }, 'Con altura de ojos 1,6.ResultadoValorAltura h31.6'],
  ],
  [
    'complex',
    'Argand',
    [{ 'Operación visual': 'pow', 'Exponente n': '4', 'Valor de z1': '1+i' }, 'Con n = 4.'],
    [{ 'Valor de z1': '2-i' }, 'Con n = 4.=−7−24i'],
  ],
  [
    'complex',
    'Argand',
    [{ 'Operación visual': 'prod', 'Valor de z1': '3+4i', 'Valor de z2': '1-2i' }, '=11−2i'],
    [{ 'Valor de z1': '1+i' }, 'Con z2 = 1-2i.=3−i'],
    [{ 'Operación visual': 'conj', 'Valor de z1': '2+i' }, '=2−i'],
  ],
  [
    'complex',
    'AC',
    [
      { Conexión: 'paralelo', R: '10', L: '0,1', C: '0' },
      'Con conexión paralelo, R 10 Ω, L 0,1 H, f = 50 Hz y V 220 V.',
    ],
    [{ R: '20', V: '5' }, 'Con conexión paralelo, R 20 Ω, L 0,1 H y f = 50 Hz.'],
  ],
  [
    'complex',
    'AC',
    [{ R: '30', L: '0,2', f: '50', V: '220' }, 'Con R 30 Ω y L 0,2 H.'],
    [{ C: '20u', f: '60', V: '230' }, 'Con C 20 uF.'],
  ],
  [
    'trig',
    'Aplicaciones',
    [{ 'Distancia d': '20', 'Elevación (°)': '35', 'Altura de ojos': '160 cm' }, 'Escribe la unidad'],
    // Whoever has no unit in the next problem has no such eyes either.
    [{ 'Distancia d': '30', 'Elevación (°)': '45' }, 'ResultadoValorAltura h30'],
    [
      { Problema: 'depresion', 'Depresión (°)': '45' },
      'Con altura h = 50.ResultadoValorDistancia horizontal50',
    ],
  ],
  [
    'trig',
    'Triángulo',
    [{ 'lado a': '5', 'lado b': '6', 'ángulo C': '1', 'Ángulos en': 'rad' }, 'Con ángulos en radianes.'],
    [{ 'lado b': '10', 'ángulo A': '30', 'ángulo B': '45' }, 'Área ≈ 34.150635'],
  ],
  [
    'trig',
    'Ángulos',
    [{ Unidad: 'rad', Ángulo: '2' }, 'Con unidad radianes.UnidadValorGrados≈ 114.59155903°'],
    [{ Unidad: 'deg', Ángulo: '60' }, 'UnidadValorGrados60°'],
  ],
  [
    'trig',
    'Ángulos',
    [{ Unidad: 'grad', Ángulo: '150' }, 'Con unidad gradianes.UnidadValorGrados135°'],
    // Nobody writes gradians with π.
    [{ Ángulo: '5π/6' }, 'UnidadValorGrados150°'],
  ],
  [
    'fourier',
    'DFT/FFT',
    [
      { 'Señal x(t)': 'cos(6π t)', 'Frecuencia de muestreo fs (Hz)': '32', 'Número de muestras N': '32' },
      'Picos: 3 Hz',
    ],
    // Sampled too slowly for this one.
    [{ 'Señal x(t)': 'cos(40π t)' }, 'Con fs (Hz) = 32 y N = 32.Picos: 12 Hz'],
  ],
  [
    'logic',
    'Simplificar',
    [
      { 'Variables (o su número)': '3', 'Mintérminos Σm': '1, 3', 'Indiferencias X': '5' },
      "Con indiferencias X = 5.Expresión mínimaSOP A'C",
    ],
    [{ 'Mintérminos Σm': '1, 2' }, "Con variables 3.Expresión mínimaSOP A'B'C + A'BC'"],
  ],
  [
    'logic',
    'Simplificar',
    [{ 'Variables (o su número)': '3', 'Mintérminos Σm': '1, 3' }, "Expresión mínimaSOP A'C"],
    [
      { 'Mintérminos Σm': '0, 4, 8, 12' },
      "Con variables 3.A, B, C no bastan para estos números: las variables son A, B, C, D.Expresión mínimaSOP C'D'",
    ],
  ],
  [
    'logic',
    'Predicados',
    [{ 'Dominio y definiciones': 'D = {1, 2}\nP(x) := x > 1', Fórmula: '∀x P(x)' }, 'Resultado∀x P(x)Falsa'],
    [
      { Fórmula: '∃x P(x)' },
      'Con dominio y definiciones D = {1, 2}; P(x) := x > 1.Resultado∃x P(x)Verdadera',
    ],
  ],
  [
    'sets',
    'Funciones',
    [
      { 'Dominio A': '{1, 2}', 'Codominio B': '{2, 4}', 'f: regla en x o pares': '2x' },
      'Con codominio B = {2, 4}.Clasificación',
    ],
    [
      { 'Dominio A': '{1, 2, 3}', 'f: regla en x o pares': 'x^2' },
      'Clasificaciónf = {(1, 1), (2, 4), (3, 9)}Es función',
    ],
  ],
  [
    'stats',
    'Distrib.',
    [{ Distribución: 'gamma', 'k (forma)': '2', 'θ (escala)': '4' }, 'Con θ = 4.'],
    [{ 'k (forma)': '3' }, 'Con θ = 4.'],
  ],
  [
    'stats',
    'Distrib.',
    [
      {
        Distribución: 'hypergeometric',
        'N (población)': '50',
        'K (éxitos en N)': '5',
        'n (extracciones)': '10',
      },
      'P(',
    ],
    [{ 'n (extracciones)': '3' }, 'Con N = 50 y K = 5.'],
  ],
  [
    'numtheory',
    'MCD',
    [{ a: '84', b: '36' }, 'Resultadomcd(a, b)12'],
    // The other field does not count beside several numbers.
    [{ a: '48, 18, 30' }, 'MCD y MCM de 48, 18, 30mcd6'],
  ],
  [
    'numtheory',
    'Modular',
    [{ Operación: 'pow', Base: '2', Exponente: '10', Módulo: '1000' }, 'Resultado2^10'],
    [{ Base: '7', Exponente: '4' }, 'Con módulo 1000.Resultado7^4'],
    [{ Base: '3', Exponente: '5', Módulo: '7' }, 'Resultado3^5 mod 75'],
  ],
  [
    'stats',
    'Inferencia',
    [
      { Procedimiento: 'ks1', Lista: 'L2', 'Distribución de referencia': 'normal', μ: '6', σ: '2' },
      'Con distribución de referencia normal (μ, σ dadas), μ = 6 y σ = 2.Kolmogorov',
    ],
    [{ Lista: 'L3' }, 'Kolmogorov–Smirnov (una muestra)'],
  ],
  [
    'stats',
    'Inferencia',
    [
      { Procedimiento: 'ks1', Lista: 'L2', 'Distribución de referencia': 'normal', μ: '6', σ: '2' },
      'Con distribución de referencia normal (μ, σ dadas), μ = 6 y σ = 2.Kolmogorov',
    ],
    // Who writes μ and σ means the distribution that they are of.
    [
      { μ: '165', σ: '8', Lista: 'L3' },
      'Con distribución de referencia normal (μ, σ dadas), μ = 165 y σ = 8.Kolmogorov',
    ],
  ],
  [
    'stats',
    'Inferencia',
    [
      { Procedimiento: 'gum-ab', Distribución: 'tri', Unidad: 'mm', 'Medidas repetidas': 'L1' },
      'Con distribución triangular a/√6 y unidad mm.',
    ],
    [
      { Unidad: 's', 'Exactitud a (valor ± a)': '0,2', 'Medidas repetidas': 'L2' },
      'Con exactitud a = 0,2 y unidad s.Tipo A + tipo B (GUM)',
    ],
  ],
  [
    'stats',
    'Inferencia',
    // The example's σ and μ₀ are those of its list.
    [{ Procedimiento: 'z1', Muestra: 'sum', n: '36', x̄: '52' }, 'σ: escribe un número.'],
    [{ 'σ (conocida)': '6', 'μ₀': '50' }, 'Prueba z para la media'],
  ],
  [
    'stats',
    'Inferencia',
    [
      { Procedimiento: 'size-mean', 'σ (estimada)': '15', 'E (error máximo)': '3', 'N población': '500' },
      'Con N población 500.',
    ],
    // The same population, asked with another error.
    [{ 'E (error máximo)': '2' }, 'Con σ = 15 y N población 500.'],
  ],
  [
    'stats',
    'Inferencia',
    [
      { Procedimiento: 'prop1', 'x (éxitos)': '60', n: '100', 'p₀': '0,5', 'α (significación)': '0,01' },
      'Con α = 0,01.Prueba z para una proporción',
    ],
    [{ 'x (éxitos)': '30' }, 'Con n = 100, p₀ = 0,5 y α = 0,01.Prueba z para una proporción'],
    // A choice beside them leaves them as they are.
    [
      { 'x (éxitos)': '45', 'Hipótesis alternativa H₁': 'greater', 'α (significación)': '' },
      'Con n = 100 y p₀ = 0,5.Prueba z para una proporción',
    ],
  ],
  [
    'stats',
    'Inferencia',
    [{ Procedimiento: 'z1', 'σ (conocida)': '7', 'μ₀': '166' }, 'Prueba z para la media'],
    [{ Lista: 'L2' }, 'Con σ = 7 y μ₀ = 166.Prueba z para la media'],
    [{ 'σ (conocida)': '1', 'μ₀': '3' }, 'Prueba z para la media'],
  ],
  [
    'sets',
    'Venn',
    [
      { 'Expresión a sombrear': 'A ∩ B', 'Conjuntos del diagrama': 'A, B, C' },
      'Con conjuntos del diagrama A, B, C.Venn de A, B, C',
    ],
    [{ 'Expresión a sombrear': 'B ∪ C' }, 'Venn de B, C'],
  ],
  // An interval that a method needs stays: it may have been written for the next function.
  [
    'optim',
    'No lineal',
    [{ Método: 'golden', a: '0', b: '4' }, 'Con a = 0 y b = 4.'],
    [{ 'f(x) =': '(x-1)^2' }, 'Con a = 0 y b = 4.Mínimo local en el intervalox = 1'],
  ],
  [
    'optim',
    'Transporte',
    [
      { [COSTS]: '8 6\n5 9', Ofertas: '20 30', Demandas: '25 25', Objetivo: 'max' },
      'Con objetivo maximizar ganancia.Ganancia máxima (MODI)410',
    ],
    [{ [COSTS]: '4 8\n6 3', Ofertas: '10 10', Demandas: '12 8' }, 'Costo mínimo (MODI)76'],
  ],
  [
    'numtheory',
    'Primos',
    [{ Operación: 'rango', Mínimo: '30', Máximo: '50' }, 'Con mínimo 30.5 primos'],
    [{ Máximo: '100' }, '25 primos'],
    // Enter after each field.
    [{ Mínimo: '50' }, 'Con mínimo 50.10 primos'],
    [{ Máximo: '60' }, 'Con mínimo 50.2 primos'],
  ],
  [
    'numtheory',
    'Bases',
    [{ Número: 'FF', 'Base origen': '16', 'Base destino': '8' }, 'Con base origen 16.Resultado377'],
    [{ Número: '45', 'Base destino': '2' }, 'Resultado101101'],
  ],
  [
    'numtheory',
    'Cripto',
    [
      { Operación: 'cifrar', Mensaje: 'Hola', 'Tipo de mensaje': 't' },
      'Con primo p = 61, primo q = 53, e = 17 y tipo de mensaje texto.Mensaje cifrado3',
    ],
    [
      { Mensaje: '2 de mayo' },
      'Con primo p = 61, primo q = 53, e = 17 y tipo de mensaje texto.Mensaje cifrado538, 1',
    ],
  ],
  [
    'stats',
    'Distrib.',
    [{ Distribución: 'udiscrete', 'a (mínimo)': '10', 'b (máximo)': '20' }, 'Con a = 10.'],
    [{ 'b (máximo)': '4' }, 'P(0≤X≤2)=0.5'],
  ],
  [
    'stats',
    'Inferencia',
    [
      {
        Procedimiento: 'gum-ab',
        'Medidas repetidas': 'L2',
        'Resolución d (división mínima)': '0,01',
        'Exactitud a (valor ± a)': '0,05',
      },
      'Con resolución d = 0,01 y exactitud a = 0,05.Tipo A + tipo B (GUM)',
    ],
    [{ 'Medidas repetidas': 'L3' }, 'Tipo A + tipo B (GUM)'],
  ],
  [
    'periodic',
    'Química > Estequiometría',
    [
      { Ecuación: 'N2 + H2 -> NH3', 'Cantidad de N2': '28', 'Cantidad de H2': '3' },
      'Con N₂ 28 g y H₂ 3 g.N₂ + 3 H₂ → 2 NH₃',
    ],
    [
      { Ecuación: 'Zn + HCl -> ZnCl2 + H2', 'Cantidad de Zn': '13' },
      'Con Zn 13 g.Zn + 2 HCl → ZnCl₂ + H₂ZnCl₂ que se forma27.098 g',
    ],
  ],
  [
    'periodic',
    'Química > Disoluciones',
    [
      { fórmula: 'H2SO4', 'g de soluto': '49', 'mL de disolución': '89,3', 'g/mL': '1,12' },
      'Con volumen de disolución 89,3 mL y densidad 1,12 g/mL.',
    ],
    [
      { 'g de soluto': '10', 'g de disolvente': '200' },
      'Con soluto H2SO4 y masa de disolvente 200 g.moles de soluto0.10197 molmolalidad0.50983 m',
    ],
  ],
  [
    'periodic',
    'Química > Disoluciones',
    [{ 'g de soluto': '5', 'mL de disolución': '250' }, 'Con soluto NaCl y volumen de disolución 250 mL.'],
    // A series in the same flask.
    [
      { 'g de soluto': '10' },
      'Con soluto NaCl y volumen de disolución 250 mL.moles de soluto0.17112 molmolaridad0.68447 M',
    ],
  ],
  [
    'periodic',
    'Química > Disoluciones',
    [{ fórmula: 'H2SO4', 'g de soluto': '49', 'g de disolvente': '500' }, 'Con masa de disolvente 500 g.'],
    // The other way round than the fields stand.
    [
      { 'g/mL': '1,05', 'mL de disolución': '250', 'g de soluto': '8', fórmula: 'NaOH' },
      'Con volumen de disolución 250 mL y densidad 1,05 g/mL.',
    ],
  ],
  [
    'periodic',
    'Química > pH',
    [{ Concentración: '0,1', Constante: '1e-5' }, 'Con tipo ácido débil (Ka) y Ka 1e-5.pH3.002'],
    [{ Concentración: '0,1', pK: '4' }, 'Con tipo ácido débil (Ka) y pKa 4.pH2.5'],
  ],
  [
    'periodic',
    'Química > Gas ideal',
    [{ Presión: '2', Volumen: '10', Moles: '0,5' }, 'T487.46 K'],
    // The volume is that of the last gas.
    [{ Presión: '1', Moles: '3' }, 'Con volumen V = 10 L.T40.622 K'],
  ],
  [
    'periodic',
    'Buscar',
    [{ Familia: 'noble' }, 'Con familia gas noble.salen7'],
    [
      { Propiedad: 'fusion', Desde: '3500' },
      'Con familia gas noble, propiedad punto de fusión (K) y desde 3500.salen0Ningún elemento cumple todo. Sin «Familia: Gas noble», 2 elementos:',
    ],
  ],
  // In another order than the fields': what was written for a loan or a machine before its amount stays.
  [
    'finance',
    'Amortización',
    [{ 'Capital prestado': '10000', 'Número de cuotas n': '12' }, 'Con tasa 12 %.Cuota fija888.49'],
    [
      { [ABONOS]: '6 2000 cuota', 'Capital prestado': '20000' },
      'Con número de cuotas n = 12, tasa 12 % y abonos extraordinarios 6 2000 cuota.',
    ],
  ],
  // Another interval of the first function lies between them.
  [
    'numerical',
    'Raíces',
    [{ Método: 'bisection', 'f(x) =': 'x^2-2', a: '0', b: '2' }, 'Con a = 0 y b = 2.'],
    [{ a: '1', b: '3' }, 'Con a = 1 y b = 3.'],
    [{ 'f(x) =': 'x-10' }, 'Ya sin a = 1 y b = 3.'],
  ],
  [
    'finance',
    'Amortización',
    [
      {
        'Saldo tras el pago k': '4',
        'Refinanciar: nueva tasa (%)': '10',
        'Nuevo plazo (cuotas)': '6',
        'Costo de refinanciar': '500',
      },
      'Con costo de refinanciar 500.Refinanciación',
    ],
    // Another offer for the same loan.
    [
      { 'Refinanciar: nueva tasa (%)': '8' },
      'Con saldo tras el pago k = 4, nuevo plazo 6 cuotas y costo de refinanciar 500.Refinanciación',
    ],
  ],
  [
    'finance',
    'Tasas',
    [{ 'Tasa (%)': '24', 'Periodicidad m': '4' }, 'Con periodicidad m = trimestral (4).Tasa efectiva'],
    [{ 'Tasa (%)': '2', Tipo: 'periodica' }, 'Con periodicidad m = trimestral (4).Tasa efectiva anual8.243'],
  ],
  [
    'finance',
    'Depreciación',
    [
      { Método: 'unidades', 'Costo inicial C': '9000', [UNITS]: '1000 1500', [TOTAL]: '5000' },
      'Con total de unidades estimado 5000.',
    ],
    [
      { [TOTAL]: '4000', [UNITS]: '1000 2000', 'Costo inicial C': '8000' },
      'Con total de unidades estimado 4000.Unidades producidas: depreciación total6000.00',
    ],
  ],
  [
    'finance',
    'Bonos',
    [
      { 'Valor nominal': '5000', 'Tasa cupón anual (%)': '6', Precio: '5000' },
      'Con valor nominal 5000 y años al vencimiento 10.Rendimiento al vencimiento (YTM)6',
    ],
    [
      { 'Tasa cupón anual (%)': '8', 'Años al vencimiento': '5', 'Rendimiento YTM (%)': '10' },
      'Con valor nominal 5000.Precio del bono4613.91',
    ],
    // No coupon is named.
    [
      { 'Valor nominal': '1000', 'Años al vencimiento': '10', 'Rendimiento YTM (%)': '5' },
      'Con tasa cupón anual 8 %.Precio del bono1233.8',
    ],
  ],
  [
    'finance',
    'Más',
    [
      { 'Capital P': '1000', 'Tasa por periodo (%)': '5', 'Tiempo (periodos)': '10' },
      'Interés compuesto: monto1628.89',
    ],
    [
      { 'Capital P': '2000', 'Monto F': '3000', 'Tasa por periodo (%)': '4' },
      'Interés compuesto: tiempo10.338',
    ],
  ],
  [
    'finance',
    'Flujos',
    [
      { 'Flujo en t = 0': '-1200', 'Flujo en t = 1': '700', 'Flujo en t = 2': '800' },
      'VPN al 10\u00a0% de 3 flujos: −1200, 700 y 800',
    ],
    [
      { 'Flujo en t = 0': '-500', 'Flujo en t = 1': '600' },
      'Desde t = 2 quedan flujos de antes. QuitarlosVPN al 10\u00a0% de 3 flujos: −500, 600 y 800',
    ],
    // Of a third one, too, what stands behind its own.
    [
      {
        'Flujo en t = 0': '-900',
        'Flujo en t = 1': '500',
        'Flujo en t = 2': '600',
        'Tasa de descuento (%)': '5',
      },
      'VPN al 5\u00a0% de 3 flujos',
    ],
    [
      { 'Flujo en t = 0': '-100', 'Flujo en t = 1': '120' },
      'Desde t = 2 quedan flujos de antes. QuitarlosVPN al 5\u00a0% de 3 flujos: −100, 120 y 600',
    ],
  ],
  [
    'units',
    'Dimensional',
    [
      { Fórmula: 'P*V = n*R*T', 'Unidades de las variables': 'P: Pa; T: K' },
      'Con unidades P: Pa; T: K.Es homogénea',
    ],
    [{ Fórmula: 'T = 2*pi*sqrt(L/g)' }, 'Es homogénea, con T: periodo, L: distancia, g: gravedad. Todos'],
  ],
  [
    'physics',
    'Masa-resorte',
    [{ 'Valor de m (kg)': '2', 'Valor de v₀ (m/s)': '1' }, 'Con k = 20 N/m, x₀ = 0,2 m y v₀ = 1 m/s.'],
    [{ 'Valor de m (kg)': '1', 'Valor de k (N/m)': '25' }, 'Con x₀ = 0,2 m y v₀ = 1 m/s.'],
  ],
  [
    'physics',
    'Plano inclinado',
    [{ 'Valor de μₛ, estático': '0,5', 'Valor de μₖ, dinámico': '0,3' }, 'Con θ = 30°, m = 2 kg, μₛ = 0,50,'],
    // The static friction of the last problem would hold this block.
    [
      { 'Valor de θ (°)': '20', 'Valor de μₖ, dinámico': '0,2', 'Valor de L (m)': '8' },
      'Con m = 2 kg, μₛ = 0,20, μₖ = 0,20, L = 8 m y x₀ = 8,00 m.',
    ],
  ],
  [
    'physics',
    'Plano inclinado',
    [{ Ejemplo: '5' }, 'Con μₛ = 0,50, μₖ = 0,30, L = 5 m, x₀ = 0,50 m, F = 20 N y φ = 20°.'],
    // No force is asked for.
    [
      { 'Valor de θ (°)': '40', 'Valor de m (kg)': '5', 'Valor de μₖ, dinámico': '0,2' },
      'Con μₛ = 0,20, μₖ = 0,20, L = 5 m y x₀ = 5,00 m.',
    ],
  ],
  [
    'physics',
    'Flotación',
    [
      { 'Valor de Lado del tanque': '20' },
      'Con cubo de madera de roble (750 kg/m³), arista del cubo 10\u00a0cm y lado del tanque 20\u00a0cm.',
    ],
    // The tank of the last problem is too small for this cube.
    [
      { 'Valor de Arista del cubo': '50' },
      'Con cubo de madera de roble (750 kg/m³), arista del cubo 50\u00a0cm, lado del tanque 150\u00a0cm y agua al principio 90\u00a0cm.Flota: 75,2',
    ],
  ],
  [
    'physics',
    'Amplificador operacional',
    [
      { 'R₁ (Ω)': '2k', 'Amplitud (V) de Vi': '0,5', 'f (Hz) de Vi': '100', 'Offset (V) de Vi': '0,2' },
      'Con offset 0,2 V.',
    ],
    [{ 'R₁ (Ω)': '1k', 'Amplitud (V) de Vi': '1' }, 'Con f = 100 Hz y offset 0,2 V.'],
  ],
  // The answer is the same text with any amplitude.
  [
    'physics',
    'Amplificador operacional',
    [
      {
        'Configuración del amplificador': 'comparador',
        'Amplitud (V) de Vi': '5',
        'f (Hz) de Vi': '100',
      },
      'Vo = ±13,5',
    ],
    [{ 'Amplitud (V) de Vi': '3' }, 'Con f = 100 Hz.Vo = ±13,5'],
  ],
  [
    'physics',
    'Condensadores',
    [{ 'Valor de Separación d': '2', 'V exacto (V)': '24' }, 'Con lámina dentro 50 % y lado l'],
    [{ 'Valor de Separación d': '3', 'Valor de Lado l': '20' }, 'Con V exacto 24 V.'],
  ],
  [
    'physics',
    'Leyes de Kepler',
    [{ 'Valor de a (UA)': '2', 'Valor de e': '0,3' }, 'Con e = 0,300.'],
    [{ 'Valor de a (UA)': '5' }, 'Con e = 0,300.'],
  ],
  [
    'physics',
    'Gases',
    [
      { 'P₁': '2', 'V₁': '5', 'T₁': '27', 'n (mol)': '0,5', 'V₂ exacto': '8' },
      'Con n = 0,5\u00a0mol.P₂ = 1,539\u00a0atm',
    ],
    // Neither the amount of the last gas nor the temperature that follows from it is asked for.
    [{ 'P₁': '1', 'V₁': '12', 'P₂ exacto': '3' }, 'V₂ = 4\u00a0L'],
  ],
  [
    'physics',
    'Gases',
    // A unit is chosen after its number, as it stands in the form.
    [
      {
        'P₁': '760',
        'Unidad de presión': 'mmHg',
        'V₁': '500',
        'Unidad de volumen': 'mL',
        'V₂ exacto': '250',
      },
      'P₂ = 1520\u00a0mmHg',
    ],
    [
      { 'P₁': '2', 'Unidad de presión': 'atm', 'V₁': '6', 'Unidad de volumen': 'L', 'V₂ exacto': '3' },
      'P₂ = 4\u00a0atm',
    ],
  ],
  [
    'physics',
    'Gases',
    [{ 'P₁': '100', 'Unidad de presión': 'kPa', 'V₁': '2', 'V₂ exacto': '4' }, 'P₂ = 50\u00a0kPa'],
    // Nobody has chosen the unit for this gas.
    [{ 'P₁': '3', 'V₁': '2', 'V₂ exacto': '6' }, 'Con P₁ = 3\u00a0kPa.P₂ = 1\u00a0kPa'],
  ],
  [
    'physics',
    'Tiro parabólico',
    [{ 'Valor de v₀ (m/s)': '30', 'Valor de θ': '60' }, 't\u00a0=\u00a00,00'],
    // Nobody threw it horizontally yet.
    [{ 'Valor de v₀ (m/s)': '15', 'Valor de h₀ (m)': '20' }, 'Con θ = 60° y h₀ = 20 m.'],
    [{ 'Valor de v₀ (m/s)': '15', 'Valor de θ': '0', 'Valor de h₀ (m)': '20' }, 'Con h₀ = 20 m.'],
  ],
  [
    'physics',
    'Δ ⇄ Y',
    [{ 'Rab (Ω)': '6', 'Rbc (Ω)': '12', 'Rca (Ω)': '18' }, 'Ra\u00a0=\u00a03\u00a0Ω'],
    [{ 'Rab (Ω)': '30', 'Rbc (Ω)': '30' }, 'Con Rca 18 Ω.Ra\u00a0=\u00a06,923'],
  ],
  [
    'physics',
    'Bernoulli',
    [
      { 'Valor de Punto': '2', 'Valor de Altura z': '1' },
      'Puntos 1 a 5: r = 6; 6; 2,5; 6; 6 cm · z = 0; 1; 0; 0; 0 m',
    ],
    [
      { 'Valor de Caudal Q': '10' },
      'Con P entrada 200\u00a0kPa.Puntos 1 a 5: r = 6; 6; 2,5; 6; 6 cm · z = 0; 1; 0; 0; 0 m',
    ],
  ],
  [
    'physics',
    'Hidrostática',
    [{ 'Valor de Sonda a': '300' }, 'Con altura del líquido 300\u00a0cm.P = 130,69'],
    [{ 'Valor de Sonda a': '30' }, 'P = 104,26'],
  ],
  [
    'physics',
    'Hidrostática',
    [{ Líquido: 'hg', 'Capa de arriba': 'agua', 'Valor de Sonda a': '40' }, 'Con líquido mercurio'],
    // The water lay on the mercury.
    [{ Líquido: 'agua', 'Valor de Sonda a': '20' }, 'P = 103,28'],
  ],
  [
    'physics',
    'Efecto Doppler',
    // In the example the source moves.
    [
      { 'f fuente (Hz)': '700', 'Valor de vₒ observadores A y B': '-20' },
      'Con vₒ observadores A y B ← 20 m/s.',
    ],
    [
      { 'f fuente (Hz)': '600', 'Valor de vₛ fuente': '34' },
      'Con vₛ fuente → 34 m/s y vₒ observadores A y B',
    ],
  ],
  [
    'physics',
    'Lissajous',
    [
      { 'Valor de A (div)': '2', 'Razón a:b; admite decimales, fracciones y √': '1:2', 'Valor de δ': '90' },
      'Con B = 3,0 div.ωx : ωy = 1 : 2',
    ],
    [
      { 'Razón a:b; admite decimales, fracciones y √': '3:4' },
      'Con A = 2,0 div, B = 3,0 div y δ = 90°.ωx : ωy = 3 : 4',
    ],
  ],
  [
    'physics',
    'Cubeta de ondas',
    // These are also the values of a preset, which nobody has chosen.
    [
      {
        'Valor de Fase Δφ (F₂ adelantada)': '180',
        'Valor de Separación a': '5',
        'Valor de Longitud de onda λ': '3',
      },
      'Con fase Δφ = 180°.',
    ],
    [{ 'Valor de Longitud de onda λ': '2', 'Valor de Separación a': '6' }, 'Con fase Δφ = 180°.'],
  ],
  [
    'physics',
    'Difracción',
    [
      { 'Valor de a, ancho (µm)': '20', 'Valor de L, a la pantalla (m)': '2' },
      'Con λ = 600 nm, a = 20 µm y L = 2 m.',
    ],
    [{ 'Valor de λ (nm)': '500' }, 'Con a = 20 µm y L = 2 m.'],
  ],
  [
    'numerical',
    'Raíces',
    [
      { 'f(x) =': 'x^2 - 2', "f'(x) =": '2x', 'x₀': '2', Tolerancia: '0,001' },
      "Con f'(x) = 2x, x₀ = 2 y tolerancia 0,001.Raíz aproximada1.4142135",
    ],
    [{ 'f(x) =': 'x^3 - 7' }, 'Raíz aproximada1.91293118277239'],
  ],
  [
    'numerical',
    'Raíces',
    [{ Método: 'bisection', 'f(x) =': 'x^2 - 2', a: '1', b: '2' }, 'Con a = 1 y b = 2.Raíz aproximada1.414'],
    [
      { 'f(x) =': 'x^2 - 10' },
      'Se toma el intervalo [3, 4], donde f cambia de signo. También cambia en [−4, −3].Raíz aproximada3.162',
    ],
  ],
  [
    'numerical',
    'Interpolación',
    [
      { Datos: 'points', 'Nodos xᵢ': '1 2 4', 'Valores yᵢ': '1 4 16', 'Evaluar en x =': '3' },
      'Con nodos xᵢ = 1 2 4.Newton (diferencias divididas)p(3)9',
    ],
    [{ 'Valores yᵢ': '1 8 64' }, 'Con nodos xᵢ = 1 2 4.Newton (diferencias divididas)p(3)'],
    [{ 'Nodos xᵢ': '0 1 2' }, 'Falta la lista de valores.'],
  ],
  [
    'numerical',
    'Interpolación',
    [
      { 'Nodos xᵢ': '1 2 4', 'Valores yᵢ': '1 4 16', 'Evaluar en x =': '3' },
      'Con nodos xᵢ = 1 2 4.Newton (diferencias divididas)p(3)9',
    ],
    // The x belongs to the points, and the choice stays.
    [
      { Datos: 'function' },
      'Interpolación de grado 10 de f en [−1, 1]Error máx. (nodos equiespaciados)1.916Error máx. (nodos de Chebyshov)0.1092Fenómeno',
    ],
  ],
  [
    'numerical',
    'EDO',
    [
      {
        'y′ = f(t, y) (en un sistema, separadas por «;»)': 'v; -y',
        Incógnitas: 'y, v',
        'Valores iniciales': '1 0',
      },
      'Con incógnitas y, v y valores iniciales 1 0.Valor aproximadoy(2) ≈ −0.416',
    ],
    [
      { 'y′ = f(t, y) (en un sistema, separadas por «;»)': 'y', 'Valores iniciales': '1' },
      'Con valores iniciales 1.Valor aproximadoy(2) ≈ 7.38888',
    ],
  ],
  [
    'ode',
    'Numérico',
    [
      { 'y′ = f(t, y) =': 'y', 't₀': '1', 'y(t₀)': '1', 'Solución exacta y(t) =': 'e^(t-1)' },
      'Con t₀ = 1, paso h = 0.2 y solución exacta y(t) = e^(t-1).Resultado en t = 2, con y(1) = 1Exacta2.7182818',
    ],
    [
      { 'y′ = f(t, y) =': 'y/2', 'y(t₀)': '3' },
      'Con paso h = 0.2.Resultado en t = 2, con y(0) = 3Métodoy(t)t finalPasosOrdenEuler7.7812274',
    ],
  ],
  [
    'calculus',
    'Series',
    [
      { Herramienta: 'fourierS', 'f₁(x) =': '0', 'f₂(x) =': 'x', 'L =': '1' },
      'Con f₂(x) = x y L = 1.f(x)∼14+∑n=1∞',
    ],
    [{ 'f₁(x) =': 'x' }, 'f(x)∼−∑n=1∞2(−1)nn'],
  ],
  [
    'calculus',
    'Derivadas',
    [
      { Herramienta: 'higher', 'f(x) =': 'x^5', 'orden n': '3', 'punto x =': '2' },
      'Con orden n = 3 y punto x = 2.f′′′(x)=60x2f′′′(2)=240',
    ],
    [{ 'f(x) =': 'x^4' }, 'f′(x)=4x3'],
  ],
  [
    'calculus',
    'Derivadas',
    [
      { Herramienta: 'optim', 'largo L': '60', 'ancho W': '40' },
      'Respuesta: Corte x ≈ 7.8475; caja de 44.305 × 24.305 × 7.8475',
    ],
    [{ 'largo L': '24' }, 'Con ancho W = 40.Respuesta: Corte x ≈ 4.8548'],
    [{ Herramienta: 'param_diff', 'x(t) =': 't^2', 'y(t) =': 't^3', 'punto t =': '2' }, 'Con punto t = 2.'],
    [{ 'x(t) =': 't' }, 'Con y(t) = t^3.dydx=3t2'],
  ],
  [
    'calculus',
    'Derivadas',
    [
      { Herramienta: 'linear', 'f(x) =': 'ln(x)', 'a =': '1', 'punto x =': '1,1' },
      'Con a = 1 y punto x = 1,1.L(x)=x−1L(1110)=110',
    ],
    [{ 'f(x) =': 'x^3', 'a =': '1' }, 'Con a = 1.L(x)=3x−2'],
  ],
  [
    'calculus',
    'Áreas y volúmenes',
    [{ 'f =': 'y^2', 'g =': 'y+2' }, 'Con g = y+2.A=92'],
    [{ 'f =': 'x^2-1' }, 'A=43'],
  ],
  [
    'geometry',
    'Revolución',
    [{ 'y = f(x)': 'y', 'y = g(x)': 'y^2', hasta: '1' }, 'Con g(y) = y^2.V ≈ 0.52359878'],
    [{ 'x = f(y)': 'sqrt(x)', hasta: '4' }, 'V ≈ 25.13274123'],
  ],
  [
    'geometry',
    'Revolución',
    [{ 'y = f(x)': 'y^2 + 1', desde: '0', hasta: '1' }, 'V ≈ 4.71238898'],
    // The field has another name by now.
    [{ 'x = f(y)': '4 - x^2' }, 'V ≈ 107.23302924'],
  ],
  [
    'calculus',
    'Integrales',
    // The function and its 0 stand in the example, too.
    [{ Herramienta: 'apply', aplicación: 'work', 'f(x) =': 'x^2', a: '0', b: '3' }, 'Con a = 0 y b = 3.W=9'],
    [{ 'f(x) =': 'x^3' }, 'Con a = 0 y b = 3.W=814'],
  ],
  [
    'geometry',
    'Entre curvas',
    [{ 'f(x)': 'x', 'g(x)': 'x^2', a: '0', b: '2' }, 'Con g(x) = x^2.MagnitudValorÁrea de x = 0 a x = 2'],
    [{ 'f(x)': '4-x^2' }, 'MagnitudValorÁrea de x = −2 a x = 2'],
  ],
  [
    'conics',
    'Construir',
    [
      { 'Tipo de cónica': 'hyperbola', a: '4', b: '3', 'giro θ (°)': '30' },
      'Con C = (1, 1) y giro θ = 30°.Hipérbola',
    ],
    [{ 'Tipo de cónica': 'parabola', F: '0, 2' }, 'Parábola'],
  ],
  [
    'taylor',
    'Series',
    [{ 'Término general aₙ': '1/2^n', 'Primer índice n₀': '0' }, 'Con primer n = 0.La serie converge.'],
    [{ 'Término general aₙ': '1/n^3' }, 'La serie converge.'],
  ],
  [
    'calculus',
    'Sucesiones',
    [{ 'a₁': '5', d: '3', n: '8' }, 'an=5+3(n−1)'],
    [{ 'a₁': '2', aₙ: '50', Sₙ: '338' }, 'an=2+4(n−1)'],
  ],
  [
    'calculus',
    'Sucesiones',
    [{ 'Tipo de progresión': 'geom', 'a₁': '2', aₙ: '162', Sₙ: '242' }, 'an=2'],
    // It has no such sum.
    [
      { 'a₁': '5', r: '1/2' },
      'No hay un número natural de términos con esos datos. Se responde sin Sₙ = 242.an=5',
    ],
  ],
  [
    'calculus',
    'Sucesiones',
    [{ 'Datos conocidos': 'interp', 'primero A': '7', 'último B': '27', 'medios k': '4' }, 'an=7+4(n−1)'],
    [{ 'primero A': '3', 'último B': '13' }, 'Con medios k = 4.an=3+2(n−1)'],
  ],
  [
    'multivar',
    'Integrales',
    [{ 'x hasta': '2', 'y desde': '0', densidad: 'x' }, 'Con densidad x.valorÁrea2Masa2.666666667'],
    [{ 'x hasta': '1', 'y hasta': '3' }, 'valorÁrea3Masa3'],
  ],
  [
    'geometry',
    'Analítica',
    [{ P: '0, 0', Q: '6, 8', 'razón r (PR : RQ)': '1:3' }, 'Con razón r = 1:3.d = 10'],
    [{ P: '1, 1', Q: '4, 5' }, 'd = 5'],
  ],
  [
    'multivar',
    'Derivadas',
    [
      { 'Función f(x,y) o f(x,y,z)': 'x y z', 'Punto P': '1,2,3', 'Incremento Δ': '0.1, 0.1, 0.2' },
      'Con P = (1, 2, 3).Numérico en Pvalorf(P)6',
    ],
    [{ 'Función f(x,y) o f(x,y,z)': 'x^2 y' }, 'DominioDf=R2'],
  ],
  [
    'multivar',
    'Extremos',
    [
      { 'Función f(x,y) o f(x,y,z)': 'x^2 + y^2', 'Caja de búsqueda xmin, xmax, ymin, ymax': '-1, 1, -1, 1' },
      'Con caja -1, 1, -1, 1.Puntos críticos (numérico, 1)puntofDtipo(0, 0)04mínimo',
    ],
    [
      { 'Función f(x,y) o f(x,y,z)': '(x - 40)^2 + y^2' },
      'Puntos críticos (numérico, 1)puntofDtipo(40, 0)04mínimo',
    ],
  ],
  [
    'stats',
    'Inferencia',
    [
      { Procedimiento: 'gum-prop', 'Fórmula del resultado': '2L', Unidad: 'm' },
      'Con unidad m.Propagación de incertidumbres (GUM)(2.500±0.004)',
    ],
    [
      {
        'Variables (una por línea: nombre = valor ± u)': 'm = 3 ± 0.1',
        'Fórmula del resultado': '2m',
      },
      'Propagación de incertidumbres (GUM)(6.00±0.20)\\',
    ],
  ],
  [
    'numtheory',
    'Cripto',
    [{ 'Primo p': '11', 'Primo q': '13', e: '7' }, 'Con e = 7.ClavesMódulo n143φ(n)120Exponente público e7'],
    [{ 'Primo p': '5', 'Primo q': '17' }, 'ClavesMódulo n85φ(n)64Exponente público e3'],
  ],
  [
    'numtheory',
    'Cripto',
    [
      { Operación: 'descifrar', Cifrado: '3000, 2185, 745, 1632', 'Tipo de mensaje': 't' },
      'Con primo p = 61, primo q = 53, e = 17 y tipo de mensaje texto.Mensaje descifradoHola',
    ],
    [{ 'Primo p': '3', 'Primo q': '11', e: '7', Cifrado: '29' }, 'Con e = 7.Mensaje descifrado2'],
  ],
  [
    'matrices',
    'Sistemas',
    [{ Datos: 'matrix', 'A (o [A | b])': 'A', b: 'B' }, 'Con b = B (3×1).Solución única'],
    [{ 'A (o [A | b])': 'J' }, 'Con b = B (3×1).Solución única'],
    [{ 'A (o [A | b])': 'C' }, 'Con b = última columna de A.Sin solución'],
  ],
  [
    'matrices',
    'Eliminación',
    [{ Matriz: 'A', Barra: '1' }, 'Con barra aumentada: última columna = b.'],
    [{ Matriz: 'C' }, 'Con barra aumentada: última columna = b.'],
  ],
  [
    'matrices',
    'Operaciones',
    [{ Matriz: 'A', Método: 'sarrus' }, 'Determinante de A (Sarrus)'],
    [{ Matriz: 'C' }, 'La regla de Sarrus solo vale para 3×3. Se calcula por reducción.Determinante de C'],
  ],
  [
    'conics',
    'Construir',
    [{ 'Tipo de cónica': 'parabola', V: '1, 1', F: '3, 1' }, 'Parábola'],
    [{ F: '0, 2' }, 'Con V = (1, 1).Parábola'],
  ],
  [
    'geometry',
    'Sólidos',
    [{ Sólido: 'cono', 'radio r': '5', 'altura h': '12' }, 'MagnitudValorVolumen≈ 314.159265'],
    [{ 'radio r': '3' }, 'Con altura h = 12.MagnitudValorVolumen≈ 113.097336'],
  ],
]

// The rest element gathers the first, the second and any further problems into one list, so a form
// may have three or four rounds without other code. The table's type asks for at least two, so the
// title below can rely on there being a second.
for (const [id, tab, ...problems] of FORMS) {
  // The second answer is part of the title because many entries share an app and a tab, and
  // Playwright refuses two tests of one file with the same title. A new entry for a tab that is
  // already in the table therefore needs a second answer that differs from those of its
  // neighbours.
  test(`${id}, ${tab}: ${problems[1][1]}`, async ({ app }) => {
    // Opened once for a form and not again between its rounds. What one answer leaves in the
    // fields is the very thing under test, and opening the app anew could wipe it out.
    await app.open(id)
    // A path such as «Química > pH» is walked from the outside in, one tab after the other,
    // because the inner tab can only be chosen inside the outer one. A plain name gives a list of
    // one.
    for (const name of tab.split(' > ')) await app.tab(name)
    // A locator is looked up anew each time it is read, so it can be made before there is any
    // answer. It may match several elements, and their text is taken raw: cells and fractions run
    // together without a space or a bar. That is why the table has «A=92» for the area 9/2 and
    // «W=814» for the work 81/4, and «MagnitudValorVolumen» for three cells of a table.
    const answer = app.screen.locator('[aria-live], .tg-out').filter({ visible: true })
    // The rounds must run in order, each on what the one before left. For the primes, 30 to 50
    // gives 5. Then only the maximum becomes 100, and 25 primes show that the old 30 no longer
    // counts. A minimum of 50 gives the 10 primes up to 100, and a maximum of 60 written after it
    // leaves 2, 53 and 59, so this time the minimum was kept. Skipping or swapping a round would
    // change what the next one has to answer.
    for (const [fields, text] of problems) {
      // Entries come in the order in which the table writes them, since no label looks like an
      // integer, which JavaScript would move to the front. The order is part of a problem: the gas
      // entries choose a unit after its number, and one of the solution entries fills its fields
      // the other way round than they stand. Sorting the keys of an entry would test something
      // else.
      for (const [name, value] of Object.entries(fields)) {
        // Looked up just before it is filled, because an earlier choice may have changed the form:
        // the type of conic decides whether a and b or a focus is asked for, and in «Revolución»
        // the label itself turns from «y = f(x)» into «x = f(y)». The match must be whole, or «a»
        // would find many labels. What remains has to be a single element, since the next step
        // works on one only; a field that both ways find counts once.
        const field = app.screen
          .getByLabel(name, { exact: true })
          // The label around a list has its choices in it.
          .or(app.screen.getByRole('combobox', { name, exact: true }))
          .filter({ visible: true })
        // The table does not say which fields are lists, so the element is asked. For a list the
        // text is an option, usually its value, such as «pow» or «bisection»; anywhere else it
        // replaces the whole content in one step. A text typed or deleted sign by sign is a
        // different case, which has its own test below.
        if (await field.evaluate((el) => el.localName === 'select')) await field.selectOption(value)
        else await field.fill(value)
      }
      // The key goes to whatever has the focus, which after filling is the field written last.
      // Pressing it once, after all fields of the round, keeps half a problem from being answered.
      // Where Enter after each field matters, the table gives each field a round of its own, as
      // for the limits of the primes.
      await app.page.keyboard.press('Enter')
      // Asked repeatedly, because an answer may take a while and the one from the last round can
      // still be on show. It is enough that one visible text begins as expected. Since the
      // beginning is compared, «Área ≈ 17.320508» also proves that no sentence about old values
      // stands before it: the side a = 9 of the first triangle is gone. Only the outer space is
      // trimmed, so the no-break spaces inside an expected text have to be written as such.
      await expect
        .poll(async () => (await answer.allTextContents()).some((shown) => shown.trim().startsWith(text)))
        .toBe(true)
    }
  })
}

// In the table a field changes from one whole text to another. Here it passes through shorter and
// shorter texts and through the empty one, and the values beside it must still be seen as those of
// the problem that was answered before.
test('A text that is taken away sign by sign makes way for another problem', async ({ app }) => {
  await app.open('optim')
  await app.tab('Transporte')
  // Used for the first filling, for deleting and for typing again, so all three surely act on the
  // same field.
  const costs = app.screen.getByLabel(COSTS)
  // Two rows of two costs; the semicolon does here what the line break does in the table. The loop
  // further down counts on this exact text.
  await costs.fill('8 6; 5 9')
  // Supplies and demands both add up to 50 and are written only this once. The end of the test
  // depends on their still standing in the form without counting any more.
  await app.screen.getByLabel('Ofertas').fill('20 30')
  await app.screen.getByLabel('Demandas').fill('25 25')
  // Other tabs may hold a button of the same name, so only the visible one is meant. It is pressed
  // for both problems, and it works wherever the caret is, also in the costs, which can have
  // several lines.
  const calculate = app.screen.getByRole('button', { name: 'Calcular' }).filter({ visible: true })
  await calculate.click()
  // The first problem must really have been answered before anything is deleted. Without an
  // answer, what follows would be the correction of an unfinished problem, the case of the next
  // test, and the supplies would rightly stay. The objective is left alone, so the title speaks of
  // a cost and not of a profit.
  await expect(app.screen.getByText('Costo mínimo (MODI)')).toBeVisible()
  // Backspace deletes what stands before the caret, so the caret has to be behind the last sign of
  // the last row.
  await costs.press('Control+End')
  // Runs once for each character of the text, which has eight, spaces and semicolon included; the
  // character itself is not used. With a shorter text here, a rest of the old costs would remain
  // in front of the new ones.
  for (const _ of '8 6; 5 9') await costs.press('Backspace')
  // Sends a key for each sign, as a person would, so the field holds «1», «1 », «1 2» and so on in
  // turn. Filling it at once would jump from the old costs to the new ones and pass by the states
  // that this test is about.
  await costs.pressSequentially('1 2; 3 4')
  // Only the costs have been written since the last answer; nothing new was said about supplies or
  // demands.
  await calculate.click()
  // The old 20 30 would fit the new costs in number and give a plausible but unasked answer. The
  // form has to ask for supplies instead, which shows that those left from the first problem were
  // not taken over.
  await expect(app.screen.getByText('Faltan las ofertas.')).toBeVisible()
})

// The counterpart to the table's bisection entries. There a new function after an answer drops the
// old interval, as when x^2 - 10 replaces x^2 - 2 and [3, 4] is taken in place of 1 and 2. Here
// the function changes too, but no answer lies between, so the interval has to stay.
test('What is written over before anybody asked for an answer is a correction', async ({ app }) => {
  await app.open('numerical')
  await app.tab('Raíces')
  // Whole labels are needed for «a» and «b», which occur inside many others, and hidden forms may
  // have fields of the same name.
  const field = (name: string) => app.screen.getByLabel(name, { exact: true }).filter({ visible: true })
  // Chosen first, because the ends a and b belong to a method that works on an interval. The
  // option is named by what the list shows, while the table uses its value.
  await app.screen.getByRole('combobox', { name: 'Método' }).selectOption({ label: 'Bisección' })
  // Nothing asks for an answer after this, so the function is part of a problem that is still
  // being written.
  await field('f(x) =').fill('cos(x)')
  // The interval from 3 to 6 suits both functions. The cosine goes from about -0.99 to 0.96 and
  // the sine from about 0.14 to -0.28, so each changes its sign and the interval need not be
  // refused or replaced for either.
  await field('a').fill('3')
  await field('b').fill('6')
  // Written after a and b, which makes it the critical order: a form that took each new function
  // for a new problem would drop the two ends at this point.
  await field('f(x) =').fill('sen(x)')
  // The first request for an answer in this test. It goes to the function's field, which was
  // filled last.
  await app.page.keyboard.press('Enter')
  // The sentence names the ends that counted, so it proves that both were kept. Had the form
  // looked for an interval by itself, the answer would begin with another sentence.
  await expect(app.screen.getByText('Con a = 3 y b = 6.').filter({ visible: true })).toBeVisible()
})
