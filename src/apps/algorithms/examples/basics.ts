/*
 * Supplies the examples of the first two gallery areas, straight-line calculations and then
 * choices between branches. `inArea` completes each entry: it splits `firma` into a name and its
 * parameters, stamps the area, puts "Qué aprendes: " before the lesson and trims the line break
 * that opens `codigo`. The values in `prueba` are source text, which is why a text argument
 * carries its own double quotes inside the string. The gallery test runs each program with
 * `prueba`, compares what is shown with `espera`, and prints the parsed program back, so spacing
 * and indentation in `codigo` must match the printer exactly.
 */
import { inArea } from './example.ts'

/**
 * Order matters in several programs. The swap saves `a` first: with 3 and 8, `aux` keeps 3, `a`
 * becomes 8 and `b` takes 3 back. A grade of 7.5 fails ≥ 9 and stops at ≥ 7, so the limits must go
 * from high to low. The quadratic rules out `a` = 0 before it divides by 2a; for 1, -5, 6 the
 * discriminant is 1, giving 2 and 3. For 7384 seconds, 2 hours leave 184, which hold 3 minutes,
 * and 7384 mod 60 is 4. The year 1900 divides by 100 but leaves 300 modulo 400, hence `falso`.
 */
export const basics = [
  ...inArea('Primeros pasos', [
    {
      id: 'hola',
      titulo: 'Un saludo',
      nivel: 1,
      d: 'Saluda a quien le digas.',
      aprende: 'un texto entre comillas calcula lo que pongas entre llaves.',
      firma: 'saluda(nombre)',
      tipo: 'texto',
      prueba: { nombre: '"Ana"' },
      espera: '¡Hola, Ana!',
      codigo: `
devolver "¡Hola, {nombre}!"`,
    },
    {
      id: 'area-circulo',
      titulo: 'Área de un círculo',
      nivel: 1,
      d: 'Calcula el área de un círculo a partir de su radio.',
      aprende: '«:=» guarda un valor y «devolver» lo entrega.',
      firma: 'circulo(r)',
      prueba: { r: '3' },
      espera: 28.2743338823,
      codigo: `
A := pi * r^2
devolver A`,
    },
    {
      id: 'fahrenheit',
      titulo: 'De Celsius a Fahrenheit',
      nivel: 1,
      d: 'Pasa una temperatura de grados Celsius a Fahrenheit.',
      aprende: 'un parámetro es el dato que cambia de una vez a otra.',
      firma: 'fahrenheit(c)',
      prueba: { c: '25' },
      espera: 77,
      codigo: `
devolver 9/5 * c + 32`,
    },
    {
      id: 'intercambio',
      titulo: 'Intercambiar dos valores',
      nivel: 1,
      d: 'Cambia entre sí los valores de dos variables.',
      aprende: 'guardar un valor borra el anterior, y por eso hace falta una variable auxiliar.',
      firma: 'intercambia(a, b)',
      tipo: 'vector',
      prueba: { a: '3', b: '8' },
      espera: '[8, 3]',
      codigo: `
aux := a
a := b
b := aux
devolver [a, b]`,
    },
    {
      id: 'horas-minutos',
      titulo: 'Segundos en horas y minutos',
      nivel: 2,
      d: 'Reparte un número de segundos en horas, minutos y segundos.',
      aprende: 'la parte entera da el cociente y «mod» da el resto.',
      firma: 'reloj(t)',
      tipo: 'texto',
      prueba: { t: '7384' },
      espera: '2 h 3 min 4 s',
      codigo: `
horas := floor(t / 3600)
minutos := floor((t mod 3600) / 60)
devolver "{horas} h {minutos} min {t mod 60} s"`,
    },
  ]),
  ...inArea('Decisiones', [
    {
      id: 'par-impar',
      titulo: '¿Par o impar?',
      nivel: 1,
      d: 'Dice si un número entero es par o impar.',
      aprende: '«si» y «si no» eligen uno de dos caminos.',
      firma: 'paridad(n)',
      tipo: 'texto',
      prueba: { n: '7' },
      espera: 'impar',
      codigo: `
si n mod 2 = 0
  devolver "par"
si no
  devolver "impar"`,
    },
    {
      id: 'mayor-de-tres',
      titulo: 'El mayor de tres',
      nivel: 1,
      d: 'Busca el mayor de tres números.',
      aprende: '«si no, si» encadena condiciones, y ∧ exige dos a la vez.',
      firma: 'mayor3(a, b, c)',
      prueba: { a: '4', b: '9', c: '6' },
      espera: 9,
      codigo: `
si a ≥ b ∧ a ≥ c
  devolver a
si no, si b ≥ c
  devolver b
si no
  devolver c`,
    },
    {
      id: 'calificacion',
      titulo: 'La nota en palabras',
      nivel: 1,
      d: 'Convierte una nota de 0 a 10 en su calificación.',
      aprende: '«según» se queda con el primer caso que encaja.',
      firma: 'calificacion(nota)',
      tipo: 'texto',
      prueba: { nota: '7.5' },
      espera: 'notable',
      codigo: `
según nota
  caso ≥ 9
    devolver "sobresaliente"
  caso ≥ 7
    devolver "notable"
  caso ≥ 5
    devolver "aprobado"
  en otro caso
    devolver "suspenso"`,
    },
    {
      id: 'bisiesto',
      titulo: '¿Es bisiesto?',
      nivel: 2,
      d: 'Dice si un año es bisiesto en el calendario gregoriano.',
      aprende: 'una condición es un valor, verdadero o falso, que se puede devolver.',
      firma: 'bisiesto(a)',
      tipo: 'logico',
      prueba: { a: '1900' },
      espera: 'falso',
      codigo: `
devolver (a mod 4 = 0 ∧ a mod 100 ≠ 0) ∨ a mod 400 = 0`,
    },
    {
      id: 'fin-de-semana',
      titulo: '¿Qué clase de día es?',
      nivel: 2,
      d: 'Clasifica un día de la semana por su nombre.',
      aprende: 'los textos se comparan sin mirar mayúsculas ni tildes.',
      firma: 'jornada(dia)',
      tipo: 'texto',
      prueba: { dia: '"Sabado"' },
      espera: 'fin de semana',
      codigo: `
según dia
  caso "sábado", "domingo"
    devolver "fin de semana"
  caso "lunes", "martes", "miércoles", "jueves", "viernes"
    devolver "laborable"
  en otro caso
    devolver "no es un día"`,
    },
    {
      id: 'segundo-grado',
      titulo: 'Ecuación de segundo grado',
      nivel: 2,
      d: 'Da las soluciones reales de ax² + bx + c = 0.',
      aprende: 'el signo del discriminante decide cuántas soluciones hay.',
      firma: 'cuadratica(a, b, c)',
      prueba: { a: '1', b: '-5', c: '6' },
      espera: '[2, 3]',
      codigo: `
D := b^2 - 4 * a * c
si a = 0
  devolver "no es de segundo grado"
si no, si D > 0
  devolver [(-b - sqrt(D)) / (2a), (-b + sqrt(D)) / (2a)]
si no, si D = 0
  devolver -b / (2a)
si no
  devolver "sin soluciones reales"`,
    },
  ]),
]
