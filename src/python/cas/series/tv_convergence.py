"""Whether an infinite sum or product converges, why it does not, and its value where no formula gives it."""

import mpmath
from sympy import Float, Product, S, Sum, Symbol, cos, fraction, lambdify, log, sin, tan

from tv_core import step, value_at
from tv_limit_values import Open, compare_rates, growth, is_known, reading_at
from tv_patience import within


def converges(series):
    """True, False, or None when it is not known, for an infinite Sum or Product."""
    term, (k, lower, upper) = series.function, series.limits[0]
    if lower is S.NegativeInfinity:
        halves = [converges(series.func(side, (k, 1, S.Infinity))) for side in (term.subs(k, -k), term)]
        halves = halves if upper is S.Infinity else halves[:1]
        return False if False in halves else None if None in halves else True
    if isinstance(series, Sum) and (plain := _plainly_converges(term, k)) is not None:
        return plain
    try:
        answer = within(3, series.is_convergent)
    except (NotImplementedError, ValueError, TypeError, AttributeError, RecursionError, ZeroDivisionError):
        return None
    if answer not in (True, False):
        return None
    waves = term.atoms(sin, cos, tan)
    if isinstance(series, Product) or not any(wave.has(k) for wave in waves):
        return bool(answer)
    # SymPy's tests look at sizes only: they call sin(k)/k and 1 - cos(1/k) divergent, and neither is.
    if any(abs(value_at(wave.args[0], {k: 10**6}) or 0) > 100 for wave in waves):
        if any(abs(value_at(term, {k: 10**6 + i}) or 0) > 1e-2 for i in range(5)):
            return False
        return True if answer and not any(wave.has(k) for wave in fraction(term)[1].atoms(sin, cos, tan)) else None
    speed = decay(term, k)
    return None if speed is None or abs(speed - 1) < 0.02 and answer else speed > 1.02


def _plainly_converges(term, k):
    """The ratio test and the comparison with 1/k^p by numbers, where they leave no doubt; None otherwise."""
    if term.free_symbols - {k} or any(wave.has(k) for wave in term.atoms(sin, cos, tan)):
        return None
    values = [_far_values(term, k, (at, at + 1)) for at in (30, 100, 300)]
    if not all(values):
        return None
    ratios = [abs(after / before) for before, after in values]
    if all(ratio < 0.9 for ratio in ratios) and ratios[2] < ratios[0] + 0.01:
        return True
    if len({value > 0 for pair in values for value in pair}) > 1:
        return None
    if (verdict := _by_growth(term, k)) is not None:
        return verdict
    speed = decay(term, k)
    # Powers of ln k bend the measured p a little; between these bounds they could decide.
    return None if speed is None or 0.3 < speed < 1.2 else speed >= 1.2


def _by_growth(term, k):
    """What comparing terms of one sign with 1/(k·ln k) says; None where their growth is not known."""
    n = Symbol('n', real=True)
    try:
        rates = growth(term.xreplace({k: n}), n)
    except Open:
        return None
    return None if rates is None else compare_rates(rates, growth(1 / (n * log(n)), n)) < 0


def numeric_value(series):
    """The value to 15 digits when two methods of different kinds agree on it, else None.

    One alone may be far off and not know it: Σ 1/(k·ln² k) from 2 is 2.1097, not the 1.9106 of extrapolation.
    """
    term, (k, lower, upper) = series.function, series.limits[0]
    ways = [lambda: series.evalf(15)]
    if not isinstance(series, Product) and upper is S.Infinity and lower.is_Integer:
        call, span = lambdify(k, term, 'mpmath'), [int(lower), mpmath.inf]
        if (total := _number(lambda: _added_up(term, k, int(lower)))) is not None:
            return total
        extrapolated = [lambda method=method: mpmath.nsum(call, span, method=method) for method in ('r+s', 'l')]
        signs = [value_at(term, {k: at}) or 0 for at in range(int(lower) + 3, int(lower) + 7)]
        if all(a * b < 0 for a, b in zip(signs, signs[1:])):
            ways = extrapolated
        else:
            ways = [extrapolated[0], lambda: mpmath.nsum(call, span, method='e'), *ways]
    elif upper.is_finite:
        return _number(ways[0])
    found = []
    for way in ways:
        value = _number(way)
        same = [other for other in found if value is not None and abs(value - other) < 1e-12 * max(1, abs(value))]
        if same:
            return same[0]
        found += [] if value is None else [value]
    return None


def _added_up(term, k, lower):
    """The sum of terms that fall so fast that 200 of them give every digit; else None. Extrapolating k!/kᵏ takes seconds."""
    with mpmath.workdps(30):
        places = range(lower, lower + 200)
        terms = _far_values(term, k, places[-1:]) and _far_values(term, k, places)
        if not terms or max(map(abs, terms[-20:])) > 1e-22 * abs(mpmath.fsum(terms)):
            return None
        return +mpmath.fsum(terms)


def _number(work):
    try:
        value = within(2, work)
        value = None if value is None else S(value)
        return Float(value, 15) if value is not None and value.is_Float and value.is_finite else None
    except (NotImplementedError, ValueError, TypeError, AttributeError, RecursionError, ZeroDivisionError):
        return None


def decay(term, k):
    """The p for which the terms shrink like 1/k^p, measured far out."""
    values = _far_values(term, k, (10**6, 10**8))
    return float(mpmath.log(abs(values[0] / values[1]), 100)) if values else None


def _far_values(term, k, places):
    """Terms as real numbers other than 0, or None where too much cancels to know them."""
    found = [reading_at(term, k, S(place), 12) for place in places]
    return [value for value, _ in found] if all(is_known(one) and one[0] != 0 for one in found) else None


def why_divergent(series, shown):
    """The step that shows the divergence, when there is a plain reason for it."""
    term, (k, _, upper) = series.function, series.limits[0]
    verdict = rf'{shown}\ \text{{diverge}}'
    if isinstance(series, Product):
        speed = decay(term - 1, k)
        if speed is None or speed > 1.001:
            return []
        return [
            step(
                'Comparar con una suma',
                verdict,
                'Π(1 + aₖ) converge solo si converge Σ aₖ, y aquí aₖ no decrece más deprisa que 1/k.',
            )
        ]
    if upper is not S.Infinity:
        return []
    last = _far_values(term, k, (10**9,))
    if last and abs(last[0]) > 0.1:
        return [step('Los términos no tienden a 0', verdict, 'Sin eso, una serie no puede converger.')]
    speed = decay(term, k)
    if speed is not None and 0 < speed < 1.001 and abs(speed * 6 - round(speed * 6)) < 0.006:
        power = '1/k' if speed > 0.999 else f'1/k^{round(speed, 3):g}'
        return [
            step(
                'Comparar con Σ 1/k^p',
                verdict,
                f'Los términos decrecen como {power}, y Σ 1/k^p solo converge si p > 1.',
            )
        ]
    return []
