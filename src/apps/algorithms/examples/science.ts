/*
 * Supplies the examples on numerical methods, physics with units and sets. Some physics entries
 * take no arguments: their `firma` is a bare name without parentheses, and `prueba` is left out,
 * so `inArea` fills in an empty object. Accumulators and loop limits there carry units too,
 * because they are added to or compared with quantities, as in `0 siemens` or `v > 0 m/s`. The
 * test runs each program again in degree mode and expects the same text, which is why the angles
 * of the projectile are written with an explicit °. `espera` may be a number or a string, since
 * both are compared as text.
 */
import { inArea } from './example.ts'

/**
 * Step sizes shape several results. Euler with h = 0.1 gives 1.1^10 = 2.5937424601, and the
 * trapezoids exceed 1/3 by 1/(6·100²), hence 0.33335. Braking loses 0.3 m/s per step, so 20 m/s
 * takes 67 steps, or 6.7 s. The fall updates `v` before `y`, and that order gives 202 steps.
 * Bisection keeps the sign change between `a` and `b` while it halves the interval 50 times. The
 * sieve starts at k·k because smaller multiples already have a smaller prime factor. Going up to
 * a·b guarantees a common multiple: 4 and 6 share 12 and 24, and `min` takes 12.
 */
export const science = [
  ...inArea('Ciencia y métodos numéricos', [
    {
      id: 'numero-e',
      titulo: 'El número e con una serie',
      nivel: 1,
      d: 'Suma 1 + 1/1! + 1/2! + … hasta el término n.',
      aprende: 'cada término se saca del anterior, y Tablas dibuja cómo converge la suma.',
      firma: 'serieE(n)',
      prueba: { n: '15' },
      espera: '2.71828182846',
      codigo: `
termino := 1
S := 1
para k desde 1 hasta n
  termino := termino / k
  S := S + termino
devolver S`,
    },
    {
      id: 'heron',
      titulo: 'Raíz cuadrada de Herón',
      nivel: 2,
      d: 'Aproxima la raíz cuadrada de un número positivo.',
      aprende: 'se repite hasta que dos aproximaciones casi coinciden.',
      firma: 'heron(a)',
      prueba: { a: '2' },
      espera: '1.41421356237',
      codigo: `
x := a
repetir
  anterior := x
  x := (x + a / x) / 2
hasta que abs(x - anterior) < x * 10^(-10)
devolver x`,
    },
    {
      id: 'biseccion',
      titulo: 'Método de bisección',
      nivel: 2,
      d: 'Busca una raíz de x³ − x − 1 entre a y b.',
      aprende: 'una función cabe en un renglón: f(x) := …',
      firma: 'biseccion(a, b)',
      prueba: { a: '1', b: '2' },
      espera: 1.32471795724,
      codigo: `
f(x) := x^3 - x - 1
si f(a) * f(b) > 0
  devolver "f no cambia de signo"
repetir 50 veces
  c := (a + b) / 2
  si f(a) * f(c) > 0
    a := c
  si no
    b := c
devolver c`,
    },
    {
      id: 'trapecios',
      titulo: 'Integral por trapecios',
      nivel: 2,
      d: 'Aproxima la integral de x² entre a y b.',
      aprende: 'un área se aproxima sumando muchas franjas estrechas.',
      firma: 'trapecios(a, b, n = 100)',
      prueba: { a: '0', b: '1' },
      espera: 0.33335,
      codigo: `
f(x) := x^2
h := (b - a) / n
S := (f(a) + f(b)) / 2
para k desde 1 hasta n - 1
  S := S + f(a + k * h)
devolver S * h`,
    },
    {
      id: 'euler',
      titulo: 'Método de Euler',
      nivel: 3,
      d: 'Resuelve y′ = y con y(0) = 1 hasta x = 1.',
      aprende: 'un «para» puede avanzar con decimales; con menos paso, el resultado se acerca a e.',
      firma: 'euler(h = 0.1)',
      prueba: { h: '0.1' },
      espera: 2.5937424601,
      codigo: `
y := 1
para x desde h hasta 1 paso h
  y := y + h * y
devolver y`,
    },
  ]),
  ...inArea('Física con unidades', [
    {
      id: 'energia-cinetica',
      titulo: 'Energía cinética (valor por defecto con unidades)',
      nivel: 1,
      d: 'Calcula la energía cinética de una masa.',
      aprende: 'las unidades se combinan solas: kg·m²/s² son julios.',
      firma: 'Ec(m, v = 10 m/s)',
      prueba: { m: '2 kg' },
      espera: '100 J',
      codigo: `
devolver 1/2 * m * v^2`,
    },
    {
      id: 'periodos-pendulo',
      titulo: 'Periodo del péndulo para varias longitudes',
      nivel: 1,
      d: 'Calcula el periodo de cuatro péndulos.',
      aprende: '«para cada» recorre una lista de magnitudes.',
      firma: 'periodos',
      espera: '2.83845379023 s',
      codigo: `
g := 9.8 m/s^2
para cada L en 0.25 m, 0.5 m, 1 m, 2 m
  T := 2 * pi * sqrt(L / g)
  mostrar "L = {L}: T = {T}"
devolver T`,
    },
    {
      id: 'resistencias-paralelo',
      titulo: 'Resistencias en paralelo (*args con unidades)',
      nivel: 2,
      d: 'Calcula la resistencia equivalente de varias en paralelo.',
      aprende: 'un acumulador con unidades empieza en un cero con unidades.',
      firma: 'paralelo(*R)',
      prueba: { R: '10 ohm, 20 ohm, 20 ohm' },
      espera: '5 Ω',
      codigo: `
G := 0 siemens
para cada r en R
  G := G + 1 / r
devolver 1 / G`,
    },
    {
      id: 'frenado',
      titulo: 'Frenado: ¿cuántos segundos?',
      nivel: 2,
      d: 'Cuenta el tiempo que tarda en pararse un coche que frena.',
      aprende: 'una condición puede comparar magnitudes.',
      firma: 'frenado',
      espera: '6.7 s',
      codigo: `
v := 20 m/s
a := 3 m/s^2
dt := 0.1 s
t := 0 s
mientras v > 0 m/s
  v := v - a * dt
  t := t + dt
devolver t`,
    },
    {
      id: 'caida-libre',
      titulo: 'Caída libre paso a paso',
      nivel: 2,
      d: 'Simula una caída desde 20 m.',
      aprende: 'el método de Euler avanza la velocidad y la altura a pasos pequeños.',
      firma: 'tcaida',
      espera: '2.02 s',
      codigo: `
y := 20 m
v := 0 m/s
g := 9.8 m/s^2
dt := 0.01 s
t := 0 s
mientras y > 0 m
  v := v + g * dt
  y := y - v * dt
  t := t + dt
devolver t`,
    },
    {
      id: 'tiro-parabolico',
      titulo: 'Tabla de un tiro parabólico',
      nivel: 2,
      d: 'Da la posición de un proyectil cada medio segundo.',
      aprende: 'el contador de un «para» puede llevar unidades; su tabla está en la pestaña Tablas.',
      firma: 'tiro',
      espera: '4.73033905933 m',
      codigo: `
v := 20 m/s
g := 9.8 m/s^2
para t desde 0 s hasta 2.5 s paso 0.5 s
  x := v * cos(45°) * t
  y := v * sin(45°) * t - g * t^2 / 2
  mostrar "t = {t}: x = {x}, y = {y}"
devolver y`,
    },
  ]),
  ...inArea('Conjuntos', [
    {
      id: 'clasifica-conjuntos',
      titulo: 'Clasificar un número con ∈ y ∉',
      nivel: 1,
      d: 'Dice si un número de 2 a 20 es primo o compuesto, y par o impar.',
      aprende: '∈ y ∉ preguntan si algo está en un conjunto, y ∩ da lo común a dos.',
      firma: 'clasifica(n)',
      tipo: 'texto',
      prueba: { n: '9' },
      espera: 'compuesto e impar',
      codigo: `
P := {2, 3, 5, 7, 11, 13, 17, 19}
Pares := {2, 4, 6, 8, 10, 12, 14, 16, 18, 20}
si n ∉ {2..20}
  devolver "no está entre 2 y 20"
si no, si n ∈ P ∩ Pares
  devolver "primo y par"
si no, si n ∈ P
  devolver "primo e impar"
si no, si n ∈ Pares
  devolver "compuesto y par"
si no
  devolver "compuesto e impar"`,
    },
    {
      id: 'mcm-conjuntos',
      titulo: 'El mcm como el menor múltiplo común (∩)',
      nivel: 1,
      d: 'Busca el menor de los múltiplos comunes de dos números.',
      aprende: 'un conjunto empieza en ∅ y crece con ∪.',
      firma: 'mcmConjuntos(a, b)',
      tipo: 'entero',
      prueba: { a: '4', b: '6' },
      espera: 12,
      codigo: `
A := ∅
B := ∅
para k desde 1 hasta a * b
  si k mod a = 0
    A := A ∪ {k}
  si k mod b = 0
    B := B ∪ {k}
mostrar A ∩ B
devolver min(A ∩ B)`,
    },
    {
      id: 'criba-conjuntos',
      titulo: 'Criba de Eratóstenes con conjuntos',
      nivel: 2,
      d: 'Encuentra los primos hasta N y los cuenta.',
      aprende: 'los múltiplos tachados se guardan en un conjunto.',
      firma: 'criba(N)',
      tipo: 'entero',
      prueba: { N: '100' },
      espera: 25,
      codigo: `
Compuestos := ∅
Primos := ∅
para k desde 2 hasta N
  si k ∉ Compuestos
    Primos := Primos ∪ {k}
    para j desde k * k hasta N paso k
      Compuestos := Compuestos ∪ {j}
mostrar Primos
devolver cardinal(Primos)`,
    },
    {
      id: 'collatz-conjuntos',
      titulo: 'Collatz: mientras n ∉ {1, 2, 4}',
      nivel: 2,
      d: 'Cuenta los pasos de Collatz hasta caer en el ciclo 4, 2, 1.',
      aprende: 'un conjunto resume varias condiciones en una.',
      firma: 'collatzCiclo(n)',
      tipo: 'entero',
      prueba: { n: '27' },
      espera: 109,
      codigo: `
pasos := 0
mientras n ∉ {1, 2, 4}
  si n mod 2 = 0
    n := n / 2
  si no
    n := 3n + 1
  pasos := pasos + 1
devolver pasos`,
    },
  ]),
]
