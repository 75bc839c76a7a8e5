// The programs of the lesson: each is an example of its app's gallery.

export const PLOT_PROGRAM = `# Una función, su derivada y sus puntos críticos
import sympy as sp
import tavelo

x = sp.symbols("x")
f = x**3 - 3*x
df = sp.diff(f, x)

tavelo.plot(f, df)

xs = sp.solve(df, x)
ys = [f.subs(x, c) for c in xs]
print("Puntos críticos:", list(zip(xs, ys)))
tavelo.plot(xs, ys)`.split('\n')

export const SUM = {
  title: 'La suma de 1 a n',
  name: 'gauss',
  n: 100,
  /** Each block's keyword, the rest of its text, and how deep it lies. */
  blocks: [
    { word: '', text: 'S := 0', depth: 0 },
    { word: 'para', text: 'k desde 1 hasta n', depth: 0 },
    { word: '', text: 'S := S + k', depth: 1 },
    { word: 'devolver', text: 'S', depth: 0 },
  ],
  /** Its translation, in which the blocks are the lines from the third on. */
  python: `def gauss(n) -> int:
    """Suma los números de 1 a n."""
    S = 0
    for k in range(1, n + 1):
        S = S + k
    return S

print(gauss(100))`.split('\n'),
}
