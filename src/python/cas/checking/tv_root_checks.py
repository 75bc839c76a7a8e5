"""What an unknown stands in, and whether a root fulfils its equation."""

from sympy import Integer, Rational

from tv_core import spoken, value_at
from tv_measure import Measure, difference
from tv_solutions import listed, statement
from tv_values import exact_at, has_value

_SAMPLES = [Rational(value) for value in ('1.37', '4.1', '0.23', '-0.59', '-3.3', '47.1', '-43.7')]


def kernels(expression, x):
    if not expression.has(x):
        return set()
    if expression.is_Add or expression.is_Mul:
        return set().union(*(kernels(part, x) for part in expression.args))
    if expression.is_Pow and expression.exp.is_Integer:
        return kernels(expression.base, x)
    return {expression}


def satisfies(left, right, unknown, root):
    """Whether a root fulfils the equation: of a family at least one member, with letters at least for some values.

    Which members and which values is asked once, of the finished answer.
    """
    if unknown.letter is not None:
        return True
    outcomes = set()
    for outcome in outcomes_of(left, right, unknown, root):
        if outcome:
            return True
        outcomes.add(outcome)
    # No sample may have hit the place where a family, or a formula with letters, has a value. ln(a·0) has none.
    letters = (left.free_symbols | right.free_symbols | root.free_symbols) - {unknown.symbol}
    if len(letters - {unknown.n}) > 1 and False in outcomes and not unknown.complex:
        return True  # √(x + 2a) = x − b has its second root only where −1/4 ≤ 2a + b ≤ 0: samples don't refute it
    return False not in outcomes and bool(letters) and has_value(exact_at(left - right, {unknown.symbol: root}))


def outcomes_of(left, right, unknown, root):
    """Whether the equation holds, at samples of the letters and of the family; None where something has no value."""
    return (outcome for _, outcome in outcomes_at(left, right, unknown, root))


def outcomes_at(left, right, unknown, root):
    """The same, each with the values of the letters."""
    x, n = unknown.symbol, unknown.n
    letters = sorted((left.free_symbols | right.free_symbols | root.free_symbols) - {x, n}, key=str)
    measure = Measure(difference(left, right))
    for count in (0, 1, -1, 2, -2, 3, 4, 5) if root.has(n) else (0,):
        for first in _SAMPLES if letters else (0,):
            for gap in (Rational(61, 100), Rational(-17, 10)) if len(letters) > 1 else (0,):
                values = {n: Integer(count), **{letter: first + gap * at for at, letter in enumerate(letters)}}
                if unknown.complex:
                    yield values, _holds_among_complex(left, right, values, x, root)
                else:
                    sign = measure.sign({**values, x: root})
                    yield values, None if sign is None else sign == 0


def _holds_among_complex(left, right, values, x, root):
    values = {letter: float(value) for letter, value in values.items()}
    values[x] = value_at(root, values)
    a, b = (None, None) if values[x] is None else (value_at(left, values), value_at(right, values))
    return None if a is None or b is None else abs(a - b) <= 1e-7 * max(1, abs(a), abs(b))


def plugged(node, x, value):
    """With the value in the place of x and nothing worked out: (√a)² still needs a ≥ 0."""
    if node == x or not node.has(x):
        return value if node == x else node
    if not (node.is_Add or node.is_Mul or node.is_Pow or node.is_Function) or node.is_Piecewise:
        return node.subs(x, value)
    return node.func(*(plugged(part, x, value) for part in node.args), evaluate=False)


def discard(way, unknown, false, why):
    """Takes false solutions out, with the step that says so."""
    if not false:
        return way
    way.roots = [root for root in way.roots if root not in false]
    titles = listed([f'{unknown.symbol} = {spoken(root)}' for root in false])
    return way.add(f'Descartar {titles}' if len(titles) < 22 else 'Descartar soluciones', statement(way, unknown), why)
