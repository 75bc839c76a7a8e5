"""Equations with counting formulas, solved in natural numbers."""

from sympy import (
    Poly,
    S,
    binomial,
    cancel,
    combsimp,
    expand,
    factor,
    factorial,
    ff,
    fraction,
    roots,
    subfactorial,
    together,
)

from tv_board import Board, equal
from tv_core import UserError, parse, result, step, typed_latex, variable_of
from tv_core import to_latex as L

TRIED = 200  # values tried where an equation has no method


def solve_counting(request):
    text = request.get('expr') or ''
    calls = []

    def called(name, value):
        def build(*arguments):
            found = value(*arguments)
            calls.append((name, arguments, found))
            return found

        return build

    names = {name: called(name, value) for name, value in FORMULAS.items()}
    equation = parse(text, names)
    if not equation.is_Relational or equation.rel_op != '==':
        raise UserError('Escribe una ecuación, como C(n,2) = 45.')
    left, right = equation.lhs, equation.rhs
    n = variable_of(request, equation)
    if not (left - right).has(n):
        raise UserError(f'La ecuación no contiene {n}.')
    if (left - right).free_symbols - {n}:
        raise UserError(f'La ecuación solo puede tener una incógnita: {n}.')
    board = Board('')
    same = _equal_combinations(calls, n, left, right)
    for name, arguments, value in calls:
        if value.has(n) and not value.has(factorial, binomial):
            shown = equal(_call(name, arguments), L(value))
            if all(done['latex'] != shown for done in board.steps):
                power = name == 'VR'
                board.aside(
                    f'Escribir {name} como potencia' if power else f'Escribir {name} sin factoriales',
                    shown,
                    why='Al dividir los factoriales casi todo se cancela.' if not board.steps and not power else '',
                )
    difference = together(combsimp(left - right) if (left - right).has(factorial) else left - right)
    if same:
        board.steps = []
        board.aside(
            'Números combinatorios iguales',
            *same[:2],
            why='Elegir a es lo mismo que descartar los otros n − a: son iguales si a = b o a + b = n.',
        )
        found = [same[2]]
    elif difference.is_rational_function(n):
        found = _polynomial(difference, n, board)
    else:
        found = _trial(left, right, n, board)
    good = [value for value in found if _holds(calls, n, value)]
    for value in sorted(set(found) - set(good)):
        board.aside(
            f'Descartar {n} = {value}', rf'{L(n)} \ne {value}', why='Haría falta elegir más elementos de los que hay.'
        )
    latex = r'\quad\text{o}\quad '.join(f'{L(n)} = {value}' for value in good) or r'\text{Sin solución natural}'
    board.steps.append(step('Solución', latex))
    return result(
        S.Zero,
        text='{' + ', '.join(map(str, good)) + '}',
        latex=latex,
        numeric=str(good[0]) if len(good) == 1 else False,
        inputLatex=typed_latex(text, names),
        steps=board.steps,
    )


def _choose(n, r):
    return ff(n, r) / factorial(r) if r.is_Integer and r <= 30 and not n.is_Integer else binomial(n, r)


def _arrange(n, r):
    return ff(n, r) if r.is_Integer and r <= 30 and not n.is_Integer else factorial(n) / factorial(n - r)


FORMULAS = {
    'C': _choose,
    'V': _arrange,
    'P': lambda n, r=None: factorial(n) if r is None else _arrange(n, r),
    'VR': lambda n, r: n**r,
    'CR': lambda n, r: _choose(n + r - 1, r),
    'PC': lambda n: factorial(n - 1),
    'D': lambda n: subfactorial(n),
}


def _call(name, arguments):
    return f'{name}({", ".join(L(argument) for argument in arguments)})'


def _equal_combinations(calls, n, left, right):
    """For C(n, a) = C(n, b): both sides of n = a + b, and that n."""
    if len(calls) != 2 or any(name != 'C' for name, _, _ in calls):
        return None
    (_, (m, a), first), (_, (o, b), second) = calls
    if m != n or o != n or a == b or not (a.is_Integer and b.is_Integer) or {first, second} != {left, right}:
        return None
    return L(n), f'{a} + {b}', int(a + b)


def _natural(difference, n):
    above = Poly(fraction(cancel(difference))[0], n)
    return sorted(int(root) for root in roots(above, filter='Z') if root >= 0) if above.degree() > 0 else []


def _polynomial(difference, n, board):
    above = expand(fraction(cancel(difference))[0])
    if above == 0:
        raise UserError('La igualdad se cumple siempre.')
    polynomial = Poly(above, n).clear_denoms()[1].primitive()[1]
    if polynomial.LC() < 0:
        polynomial = -polynomial
    board.aside('Pasar todo a un lado', L(polynomial.as_expr()), '0')
    found = _natural(difference, n)
    factored = factor(polynomial.as_expr())
    if factored.is_Mul or factored.is_Pow:
        board.aside(
            'Factorizar', L(factored), '0', why=f'{n} debe ser un número natural: solo interesan las raíces enteras.'
        )
    elif not found and polynomial.degree() == 2:
        board.aside(
            'Discriminante',
            r'\Delta',
            L(polynomial.discriminant()),
            why='No es un cuadrado perfecto: las raíces no son enteras.',
        )
    return found


def _trial(left, right, n, board):
    """Factorials and powers of the unknown: the natural numbers, one after another."""
    if isinstance(left, factorial) and left.args[0] == n and right.is_Integer:
        equal_to = next((value for value in range(1, 200) if factorial(value) == right), None)
        if equal_to is not None:
            board.aside(
                'Escribir como factorial',
                L(right),
                f'{equal_to}!',
                why='Se divide entre 2, entre 3, entre 4… hasta llegar a 1.',
            )
            return [equal_to] if equal_to > 1 else [0, 1]
    found, shown = [], []
    for value in range(TRIED):
        try:
            a, b = left.subs(n, value), right.subs(n, value)
        except (ValueError, ZeroDivisionError):
            continue
        if a.is_number and b.is_number and a.is_finite and b.is_finite:
            if a == b:
                found.append(value)
            shown.append((value, a, b))
            if not b.has(n) and a > 10 * abs(b) + 10**6 and value > 20:
                break
    if len(found) > 20:
        raise UserError('La igualdad se cumple siempre.')
    around = [row for row in shown if not found or abs(row[0] - found[0]) <= 2][:5]
    rows = r'\\ '.join(f'{value} & {L(a)} & {L(b)}' for value, a, b in around)
    board.steps.append(
        step(
            'Probar valores',
            rf'\begin{{array}}{{c|cc}}{L(n)} & \text{{izquierda}} & \text{{derecha}}\\ \hline {rows}\end{{array}}',
            'Los dos lados crecen muy deprisa: basta con probar los primeros números naturales.',
        )
    )
    return found


def _holds(calls, n, value):
    for name, arguments, _ in calls:
        amounts = [argument.subs(n, value) for argument in arguments]
        if any(not amount.is_Integer or amount < 0 for amount in amounts):
            return False
        if name in ('C', 'V', 'P') and len(amounts) == 2 and amounts[1] > amounts[0]:
            return False
    return True
