export const STARTER_PROGRAM = `# Pulsa ▶ o shift + enter para ejecutar.
import math


def hipotenusa(a, b):
    return math.sqrt(a**2 + b**2)


for cateto in range(1, 6):
    h = hipotenusa(cateto, 4)
    print(f"{cateto} y 4: {h:.3f}")
`

const example = (id: string, title: string, topic: string, code: string) => ({
  id,
  title,
  topic,
  code: code.trimStart(),
})

export const PY_EXAMPLES = [
  example(
    'tabla',
    'Tabla de valores',
    'Funciones',
    `
# Tabla de f(x) = x² − 3x + 2
def f(x):
    return x**2 - 3*x + 2


print("     x |    f(x)")
print("-------+--------")
for i in range(15):  # de −2 a 5
    x = -2 + 0.5 * i
    print(f"{x:6.1f} | {f(x):7.2f}")
`,
  ),
  example(
    'biseccion',
    'Método de bisección',
    'Métodos numéricos',
    `
# Raíz de x³ − x − 2 en [1, 2]
def f(x):
    return x**3 - x - 2


a, b = 1, 2
if f(a) * f(b) > 0:
    print("No hay cambio de signo.")
else:
    pasos = 0
    while b - a > 1e-6:
        m = (a + b) / 2
        # Nos quedamos con la mitad
        # en la que cambia el signo.
        if f(a) * f(m) <= 0:
            b = m
        else:
            a = m
        pasos += 1
    print(f"Raíz ≈ {(a + b) / 2:.6f}")
    print("Pasos:", pasos)
`,
  ),
  example(
    'newton',
    'Newton-Raphson (con SymPy)',
    'Métodos numéricos',
    `
# Resuelve cos(x) = x
import sympy as sp

x = sp.symbols("x")
expresion = sp.cos(x) - x
derivada = sp.diff(expresion, x)
print("f'(x) =", derivada)

# De expresiones a funciones numéricas
f = sp.lambdify(x, expresion, "math")
df = sp.lambdify(x, derivada, "math")

xn = 1.0
for n in range(1, 8):
    paso = f(xn) / df(xn)
    xn -= paso
    print(f"x{n} = {xn:.12f}")
    if abs(paso) < 1e-12:
        break
`,
  ),
  example(
    'taylor',
    'Serie de Taylor con SymPy',
    'Cálculo',
    `
# Polinomios de Taylor de sen x en 0
import sympy as sp

x = sp.symbols("x")
f = sp.sin(x)

for grado in [1, 3, 5, 7]:
    p = f.series(x, 0, grado + 1).removeO()
    error = abs(float((f - p).subs(x, 1)))
    print(f"P{grado}(x) =", p)
    print(f"  error en x = 1: {error:.2e}")
`,
  ),
  example(
    'fibonacci',
    'Fibonacci recursivo',
    'Recursión',
    `
# La recursión simple repite cálculos;
# con memoria, cada uno se hace una vez.
from functools import cache

llamadas = 0


def fib(n):
    global llamadas
    llamadas += 1
    if n < 2:
        return n
    return fib(n - 1) + fib(n - 2)


@cache
def rapido(n):
    if n < 2:
        return n
    return rapido(n - 1) + rapido(n - 2)


print("F(20) =", fib(20))
print("Llamadas:", llamadas)
print("F(90) =", rapido(90))
`,
  ),
  example(
    'criba',
    'Primos con la criba de Eratóstenes',
    'Teoría de números',
    `
# Se tachan los múltiplos de cada primo.
N = 100
tachado = [False] * (N + 1)
primos = []

for n in range(2, N + 1):
    if not tachado[n]:
        primos.append(n)
        for m in range(n * n, N + 1, n):
            tachado[m] = True

print(f"Hay {len(primos)} primos hasta {N}:")
print(primos)
`,
  ),
  example(
    'mcd',
    'MCD por el algoritmo de Euclides',
    'Teoría de números',
    `
# mcd(a, b) = mcd(b, resto de a entre b)
def mcd(a, b):
    while b != 0:
        q, r = divmod(a, b)
        print(f"{a} = {b} · {q} + {r}")
        a, b = b, r
    return a


print("MCD =", mcd(1071, 462))
`,
  ),
  example(
    'matriz',
    'Matrices con NumPy',
    'Álgebra lineal',
    `
# El sistema A·x = b
import numpy as np

A = np.array([[2, 1, -1],
              [-3, -1, 2],
              [-2, 1, 2]])
b = np.array([8, -11, -3])

print(f"det A = {np.linalg.det(A):.4f}")
print("Inversa:")
print(np.linalg.inv(A))

x = np.linalg.solve(A, b)
print("x =", x)
print("¿A·x = b?", np.allclose(A @ x, b))
`,
  ),
  example(
    'montecarlo',
    'Monte Carlo: estimar π',
    'Probabilidad',
    `
# De los puntos del cuadrado unidad,
# π/4 caen en el cuarto de círculo.
import random

random.seed(1)
dentro = 0
for n in range(1, 100001):
    x, y = random.random(), random.random()
    if x*x + y*y <= 1:
        dentro += 1
    if n in (100, 1000, 10000, 100000):
        print(f"{n:6} puntos: π ≈ {4 * dentro / n:.4f}")
`,
  ),
  example(
    'burbuja',
    'Ordenamiento burbuja',
    'Algoritmos',
    `
# En cada pasada, el mayor sube al final.
v = [5, 1, 4, 2, 8, 3]

for pasada in range(1, len(v)):
    hubo_cambio = False
    for i in range(len(v) - pasada):
        if v[i] > v[i + 1]:
            v[i], v[i + 1] = v[i + 1], v[i]
            hubo_cambio = True
    print(f"Pasada {pasada}: {v}")
    if not hubo_cambio:
        break

print("Ordenada:", v)
`,
  ),
  example(
    'grafica',
    'Gráfica con tavelo.plot',
    'Gráficas',
    `
# Una función, su derivada y sus puntos críticos
import sympy as sp
import tavelo

x = sp.symbols("x")
f = x**3 - 3*x
df = sp.diff(f, x)

tavelo.plot(f, df)

xs = sp.solve(df, x)
ys = [f.subs(x, c) for c in xs]
print("Puntos críticos:", list(zip(xs, ys)))
tavelo.plot(xs, ys)
`,
  ),
  example(
    'regresion',
    'Regresión lineal con NumPy',
    'Estadística',
    `
# Recta de mínimos cuadrados
import numpy as np
import tavelo

x = np.array([1, 2, 3, 4, 5, 6])
y = np.array([2.1, 3.9, 6.2, 7.8, 10.1, 12.2])

m, n = np.polyfit(x, y, 1)
residuos = np.sum((y - (m*x + n))**2)
total = np.sum((y - y.mean())**2)

recta = f"y = {m:.4f}*x {n:+.4f}"
print(recta)
print(f"R² = {1 - residuos / total:.4f}")
tavelo.plot(x, y, recta)
`,
  ),
  example(
    'euler',
    'EDO con el método de Euler',
    'Ecuaciones diferenciales',
    `
# y' = y con y(0) = 1; la solución es eᵗ
import math

h = 0.1
y = 1.0
print("  t   Euler  exacta   error")
for i in range(11):
    t = i * h
    exacta = math.exp(t)
    print(f"{t:.1f}  {y:.4f}  {exacta:.4f}  {exacta - y:.4f}")
    y += h * y  # un paso por la tangente
`,
  ),
  example(
    'entrada',
    'Leer datos con input()',
    'Entrada y salida',
    `
# input() da un texto; int() lo convierte.
nombre = input("¿Cómo te llamas? ")
n = int(input("¿Hasta qué número sumo? "))

suma = 0
for k in range(1, n + 1):
    suma += k

print(f"{nombre}, 1 + … + {n} = {suma}")
gauss = n * (n + 1) // 2
print("Fórmula de Gauss:", gauss)
print("Coinciden." if suma == gauss else "No coinciden.")
`,
  ),
]
