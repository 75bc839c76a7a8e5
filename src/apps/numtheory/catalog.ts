/*
 * Lists the number theory tools as plain data, with no calculation of its own. The default export
 * is one array: the description of the app as a whole comes first, then an entry for each tool,
 * built by the function that `toolsOn` returns. Entries that share a first string, such as
 * 'Primos' or 'Bases', stand next to each other.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Both strings are bound once here, so the calls below pass only what differs from tool to tool.
 */
const tool = toolsOn('discreta', 'numeros')

/**
 * The arguments are told apart by position alone, and all are strings, so a swapped pair would
 * still pass the type check. The fifth, with related terms, may be left out, as the Diophantine
 * entry does. The third is a sample or formula and should stay true: 1011 does encode to 0110011,
 * with parity bits 0, 1 and 0 at positions 1, 2 and 4.
 */
export default [
  describeApp(
    'Primos, factores, congruencias, bases, coma flotante y criptografía con enteros de cualquier tamaño.',
    'aritmética, números primos',
    '^ ! nCr nPr mod',
  ),
  tool(
    'Primos',
    'Test de primalidad',
    '2^89−1',
    'Decide si un entero grande es primo, con las rondas de Miller-Rabin.',
    'Fermat, Carmichael',
  ),
  tool(
    'Primos',
    'Factorización con Pollard rho',
    '2^64+1',
    'Descompone un entero grande en primos y muestra cómo.',
    'factores primos',
  ),
  tool(
    'Primos',
    'Funciones aritméticas',
    'τ, σ, φ, μ, λ',
    'Divisores de un número, y si es perfecto, abundante o amigo de otro.',
    'Euler, Möbius',
  ),
  tool(
    'Primos',
    'Criba de Eratóstenes',
    'N ≤ 400',
    'La criba animada, los primos de un intervalo, el n-ésimo y π(x).',
    'contar primos',
  ),
  tool(
    'MCD',
    'Algoritmo de Euclides',
    'a·s + b·t = mcd(a, b)',
    'MCD y MCM con sus divisiones, y la identidad de Bézout.',
    'Bézout',
  ),
  tool(
    'MCD',
    'Ecuación diofántica',
    'ax + by = c',
    'Solución general en enteros, y las soluciones no negativas.',
  ),
  tool(
    'Modular',
    'Aritmética modular',
    'a^b mod m',
    'Inversos, potencias, órdenes, raíces primitivas y raíces cuadradas módulo m.',
    'Jacobi, Legendre',
  ),
  tool(
    'Modular',
    'Teorema chino del resto',
    'x ≡ aᵢ (mod mᵢ)',
    'Resuelve un sistema de congruencias, sean o no coprimos los módulos.',
    'congruencias',
  ),
  tool(
    'Clásicos',
    'Problemas clásicos de enteros',
    'x² − Dy² = 1',
    'Ecuación de Pell, ternas pitagóricas, Fibonacci, particiones y criterios de divisibilidad.',
    'Pell, Lucas',
  ),
  tool(
    'Bases',
    'Bases y bits',
    '255.625 → base 2',
    'Cambio de base con decimales, operaciones bit a bit y complemento a dos.',
    'binario, hexadecimal, pasar a otra base',
  ),
  tool(
    'Bases',
    'IEEE 754',
    '0.1',
    'Los bits de un número en coma flotante, su valor exacto y su error de redondeo.',
    'coma flotante',
  ),
  tool(
    'Cripto',
    'RSA y Diffie–Hellman',
    'c = m^e mod n',
    'Genera claves, cifra, descifra, firma y acuerda un secreto, paso a paso.',
    'criptografía',
  ),
  tool(
    'Cripto',
    'Código de Hamming',
    '1011 → 0110011',
    'Añade bits de paridad a unos datos y corrige un bit erróneo.',
    'paridad, síndrome',
  ),
]
