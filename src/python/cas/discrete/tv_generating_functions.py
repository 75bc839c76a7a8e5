"""Generating functions, from a sequence and back."""

import re

import sympy as sp
from sympy import Add, Mul, S

from tv_board import rows
from tv_core import UserError, parse, result, simplest, spoken, step, sym, to_latex as L, to_text
from tv_foreign_text import UNFIT
from tv_recurrences import as_typed, read_recurrence

SHOWN_TERMS = 8


def generating_function(request):
    text = str(request.get('expr') or '')
    if re.search(r'\b[A-Za-z]\s*\(\s*n\b', text) and '=' in text:
        return _from_recurrence(read_recurrence(text, str(request.get('ics') or '')))
    n, x = sp.Symbol('n', integer=True, nonnegative=True), sym('x')
    f = parse(text, {'n': n})
    if not isinstance(f, sp.Expr):
        raise UserError('Escribe el término general en n, o la función generatriz en x.')
    if f.has(x) and not f.has(n):
        return series_coefficients(f, x, n)
    if len(f.free_symbols) == 1 and not f.has(n):
        [letter] = f.free_symbols
        n = sp.Symbol(letter.name, integer=True, nonnegative=True)
        f = f.subs(letter, n)
    if f.free_symbols - {n}:
        raise UserError('El término general solo puede llevar una letra, como n.')
    total, lines = S.Zero, []
    for term in Add.make_args(sp.expand(sp.expand_power_exp(f))):
        part = _of_term(term, n, x)
        lines.append(rf'{L(term)} \;\to\; {L(part)}')
        total += part
    found = _as_series_sum(total, x) if total.is_rational_function(x) else simplest(total)
    name = 'G(x)'
    steps = [
        step(
            'Definición',
            rf'{name} = \sum_{{{n}=0}}^{{\infty}} {L(f) if not f.is_Add else "(" + L(f) + ")"}\,x^{n}',
            'El coeficiente de cada potencia de x es su término.',
        ),
        step(
            'Series conocidas',
            rows(*lines),
            'Salen de 1/(1 − bx) = Σ bⁿxⁿ y de derivar: x·d/dx multiplica cada término por n.',
        ),
        step('Función generatriz', f'{name} = {L(found)}'),
    ]
    if not _same_terms(found, x, lambda at: f.subs(n, at)):
        raise UserError(UNFIT)
    return result(found, latex=f'{name} = {L(found)}', numeric=False, inputLatex=rf'a_{n} = {L(f)}', steps=steps)


def _as_series_sum(f, x):
    """A quotient whose denominator begins with 1, as in 1/(1 − 2x)."""
    above, below = sp.fraction(sp.factor(sp.cancel(sp.together(f))))
    scale, factors = sp.factor_list(below, x)
    for factor, times in factors:
        scale *= factor.subs(x, 0) ** times or 1
    below = Mul(
        *(
            (factor if factor.subs(x, 0) == 0 else sp.expand(factor / factor.subs(x, 0))) ** times
            for factor, times in factors
        )
    )
    return sp.factor(above / scale) / below


def _of_term(term, n, x):
    """Σ of c·nᵏ·bⁿ·xⁿ, perhaps over n!."""
    factor, power, base, shape = S.One, 0, S.One, None
    for part in Mul.make_args(term):
        b, exponent = part.as_base_exp()
        if not part.has(n):
            factor *= part
        elif b == n and exponent.is_Integer and exponent > 0:
            power = int(exponent)
        elif not b.has(n) and sp.degree(exponent, n) == 1:
            base *= b ** exponent.coeff(n, 1)
        elif b == sp.factorial(n) and exponent == -1 and shape is None:
            shape = 'exponential'
        elif isinstance(b, sp.binomial) and exponent == 1 and b.args[1] == n and not b.args[0].has(n) and shape is None:
            shape = b.args[0]
        else:
            raise UserError(f'No conozco la serie de {spoken(part)}.')
    series = (
        1 / (1 - base * x) if shape is None else sp.exp(base * x) if shape == 'exponential' else (1 + base * x) ** shape
    )
    for _ in range(power):
        series = sp.factor(x * sp.diff(series, x))
    return factor * (_as_series_sum(series, x) if series.is_rational_function(x) else series)


def _same_terms(f, x, term):
    series = sp.series(f, x, 0, SHOWN_TERMS).removeO()
    return all(sp.simplify(series.coeff(x, at) - term(at)) == 0 for at in range(SHOWN_TERMS))


def series_coefficients(f, x, n):
    """From G(x) back to aₙ."""
    series = sp.series(f, x, 0, SHOWN_TERMS).removeO()
    first = [sp.simplify(series.coeff(x, at)) for at in range(SHOWN_TERMS)]
    steps = [
        step(
            'Desarrollar en potencias',
            'G(x) = '
            + ' + '.join(L(value * x**at) for at, value in enumerate(first) if value != 0).replace('+ -', '- ')
            + r' + \cdots',
            'El coeficiente de xⁿ es el término aₙ.',
        )
    ]
    shown = r',\ '.join(L(value) for value in first)
    formula = _closed_form(f, x, n)
    if formula is None:
        latex = rf'a_n:\ {shown},\ \ldots'
        steps.append(step('Leer los coeficientes', latex))
        return result(
            sp.Tuple(*first),
            text=', '.join(to_text(value) for value in first),
            latex=latex,
            numeric=False,
            inputLatex=f'G(x) = {L(f)}',
            steps=steps,
            warnings=['No encontré una fórmula para el término general: estos son los primeros.'],
        )
    steps.append(
        step(
            'Separar en fracciones',
            f'G(x) = {L(sp.apart(f, x))}',
            'Cada fracción sencilla es una serie geométrica o una derivada suya.',
        )
    )
    latex = f'a_n = {L(formula)}'
    steps.append(step('Término general', latex))
    return result(formula, latex=latex, numeric=False, inputLatex=f'G(x) = {L(f)}', steps=steps)


def _closed_form(f, x, n):
    """The coefficient of xⁿ of a proper rational function with rational poles."""
    if not f.is_rational_function(x):
        return None
    total = S.Zero
    for part in Add.make_args(sp.apart(f, x)):
        above, below = sp.fraction(sp.together(part))
        if above.has(x) or not below.has(x):
            return None
        scale, factors = sp.factor_list(below, x)
        if len(factors) != 1 or sp.degree(factors[0][0], x) != 1:
            return None
        line, times = factors[0]
        constant = line.subs(x, 0)
        if constant == 0:
            return None
        ratio = -line.coeff(x, 1) / constant
        choose = Mul(*(n + i for i in range(1, times))) / sp.factorial(times - 1)
        total += above / (scale * constant**times) * choose * (1 if ratio == 1 else ratio**n)
    return simplest(total)


def _from_recurrence(problem):
    n, x, k = problem.n, sym('x'), problem.order
    if any(c.has(n) for c in problem.coefficients) or sorted(problem.given) != list(range(k)):
        raise UserError(
            f'Hacen falta coeficientes constantes y los términos {problem.name}₀ a {problem.name}₍{k - 1}₎.'
        )
    # Σ a(n+k) x^(n+k) + … : every shifted sum is G minus its first terms
    right = _of_sum(problem.g, n, x) * x**k
    for i, c in enumerate(problem.coefficients):
        right += c * x ** (k - i) * Add(*(problem.given[j] * x**j for j in range(i)))
    below = Add(*(c * x ** (k - i) for i, c in enumerate(problem.coefficients)))
    found = _as_series_sum(right / below, x)
    steps = [
        step(
            'Sumar la recurrencia',
            rf'\left({L(below)}\right) G(x) = '
            rf'{L(sp.expand(sp.cancel(right)) if right.is_polynomial(x) else sp.together(right))}',
            'Se multiplica por xⁿ y se suma para todo n: cada suma desplazada es G(x) sin sus primeros términos.',
        ),
        step('Despejar G(x)', f'G(x) = {L(found)}'),
    ]
    terms = dict(problem.terms(SHOWN_TERMS))
    if not _same_terms(found, x, lambda at: terms[at]):
        raise UserError(UNFIT)
    return result(found, latex=f'G(x) = {L(found)}', numeric=False, inputLatex=as_typed(problem), steps=steps)


def _of_sum(g, n, x):
    return (
        Add(*(_of_term(term, n, x) for term in Add.make_args(sp.expand(sp.expand_power_exp(g))))) if g != 0 else S.Zero
    )
