"""The rule behind the first terms of a sequence."""

from itertools import product

from sympy import Pow, S, cancel, expand, factor, factorial, interpolate, powsimp, root, simplify, solve

from tv_board import equal
from tv_core import UserError, factor_latex, parse, result, split_top, spoken, step, sym, to_text
from tv_core import to_latex as L
from tv_progressions import N, geometric_term, typed_number


def guess(request):
    values = [typed_number(piece, 'Cada término') for piece in split_top(str(request.get('expr') or ''))]
    if len(values) < 3:
        raise UserError('Escribe al menos tres términos.')
    if any(value.free_symbols for value in values):
        raise UserError('Los términos deben ser números.')
    shown = r',\ '.join(L(value) for value in values) + r',\ \ldots'
    for pattern in (
        _constant,
        _arithmetic,
        _geometric,
        _polynomial,
        _powers,
        _quotient,
        _alternating,
        _growing,
        _shifted_powers,
        _recurrence,
    ):
        found = pattern(values)
        if found:
            formula, text, following, steps = found
            steps.append(step('Término general', equal('a_n', formula)))
            return result(
                S.Zero,
                text=text,
                latex=f'a_n = {formula}',
                numeric=False,
                inputLatex=shown,
                steps=steps,
                warnings=[
                    f'Infinitas sucesiones empiezan así; con esta regla el siguiente término es {to_text(following)}.'
                ],
            )
    raise UserError('No encuentro una regla sencilla. Prueba a escribir más términos.')


def _found(formula, values, steps, latex=None):
    """The pattern, when it gives back every term typed."""
    if any(simplify(formula.subs(N, place) - value) != 0 for place, value in enumerate(values, 1)):
        return None
    return latex or L(formula), to_text(formula), simplify(formula.subs(N, len(values) + 1)), steps


def _gaps(values):
    return [b - a for a, b in zip(values, values[1:])]


def _ratios_of(values):
    return None if 0 in values else [b / a for a, b in zip(values, values[1:])]


def _listed(values):
    return r',\ '.join(L(value) for value in values)


def _constant(values):
    return _found(values[0], values, []) if len(set(values)) == 1 else None


def _arithmetic(values):
    gaps = _gaps(values)
    if len(set(gaps)) > 1:
        return None
    return _found(
        expand(values[0] + (N - 1) * gaps[0]),
        values,
        [step('Diferencias', _listed(gaps), f'Siempre se suma {spoken(gaps[0])}: es aritmética.')],
    )


def _geometric(values):
    ratios = _ratios_of(values)
    if not ratios or len(set(ratios)) > 1:
        return None
    first, ratio = values[0], ratios[0]
    return _found(
        ratio**N if first == ratio else first * Pow(ratio, N - 1),
        values,
        [step('Cocientes', _listed(ratios), f'Siempre se multiplica por {spoken(ratio)}: es geométrica.')],
        geometric_term(first, ratio),
    )


def _polynomial(values, told=True):
    """Constant finite differences; at least two equal ones, or any few numbers would do."""
    level, steps = values, []
    for degree in range(len(values) - 1):
        if len(level) > 1 and len(set(level)) == 1:
            return _found(factor(interpolate(values, N)), values, steps)
        level = _gaps(level)
        steps.append(
            step(
                f'Diferencias de orden {degree + 1}',
                _listed(level),
                f'Son constantes: el término general es un polinomio de grado {degree + 1}.'
                if len(level) > 1 and len(set(level)) == 1
                else '',
            )
        )
    return None


def _powers(values):
    """Squares, cubes and the like of an arithmetic progression, perhaps with 1 more or less."""
    for exponent, more in product(range(2, 7), (0, 1, -1)):
        bases = [root(abs(value - more), exponent) * (-1 if value < more else 1) for value in values]
        gaps = set(_gaps(bases))
        if all(base.is_Rational for base in bases) and len(gaps) == 1 and gaps != {0}:
            rule = expand(bases[0] + (N - 1) * gaps.pop())
            end = f' {"+" if more > 0 else "-"} 1' if more else ''
            powers = ',\\ '.join(rf'{factor_latex(base)}^{{{exponent}}}{end}' for base in bases)
            steps = [step('Escribir como potencias', powers, f'Las bases siguen la regla {spoken(rule)}.')]
            return _found(rule**exponent + more, values, steps)
    return None


def _quotient(values):
    """Numerators and denominators with a rule of their own."""
    if all(value.is_Integer for value in values) or not all(value.is_Rational for value in values):
        return None
    for scale in (1, N, N + 1):  # a fraction may have been typed in lowest terms
        scaled = [value * S(scale).subs(N, place) for place, value in enumerate(values, 1)]
        parts = [[S(value.p) for value in scaled], [S(value.q) for value in scaled]]
        rules = [
            next(
                (found for pattern in (_constant, _arithmetic, _geometric, _polynomial, _powers) if (found := pattern(part))),
                None,
            )
            for part in parts
        ]
        if all(rules):
            above, below = (parse(rule[1]) for rule in rules)
            return _found(
                factor(cancel(above / (below * scale))) if (above / below).is_rational_function(N) else above / (below * scale),
                values,
                [
                    step('Numeradores', _listed(parts[0]), f'Siguen la regla {spoken(above)}.'),
                    step('Denominadores', _listed(parts[1]), f'Siguen la regla {spoken(below)}.'),
                ],
            )
    return None


def _alternating(values):
    """(−1)^n times a sequence with a rule."""
    if 0 in values or any(a * b > 0 for a, b in zip(values, values[1:])):
        return None
    sizes = [abs(value) for value in values]
    for pattern in (_constant, _arithmetic, _geometric, _polynomial, _powers, _quotient):
        found = pattern(sizes)
        if found:
            sign = Pow(-1, N + 1 if values[0] > 0 else N)
            steps = [
                step(
                    'Signos alternos', r'(-1)^{n+1}' if values[0] > 0 else '(-1)^n', 'El signo cambia en cada término.'
                ),
                *found[3],
            ]
            return _found(sign * parse(found[1]), values, steps)
    return None


def _growing(values):
    """Quotients that follow a line in n: factorials."""
    ratios = _ratios_of(values)
    if not ratios or len(ratios) < 3:
        return None
    line = _arithmetic(ratios)
    if not line:
        return None
    rule = parse(line[1])
    slope = rule.coeff(N)
    shift = rule.subs(N, 0) / slope if slope != 0 else None
    if shift is None or not shift.is_Integer or shift < 0:
        return None
    formula = values[0] * slope ** (N - 1) * factorial(N + shift - 1) / factorial(shift)
    return _found(
        simplify(formula),
        values,
        [step('Cocientes', _listed(ratios), 'Cada cociente aumenta igual: el producto es un factorial.')],
    )


def _shifted_powers(values):
    """c·r^n + k: the differences are geometric."""
    gaps = _gaps(values)
    if len(gaps) < 3 or not (ratios := _ratios_of(gaps)) or len(set(ratios)) > 1 or ratios[0] == 1:
        return None
    ratio = ratios[0]
    scale = gaps[0] / (ratio - 1)
    formula = scale * Pow(ratio, N - 1) + values[0] - scale
    return _found(
        powsimp(formula),
        values,
        [step('Diferencias', _listed(gaps), f'Forman una progresión geométrica de razón {spoken(ratio)}.')],
    )


def _recurrence(values):
    """a_n = p·a_(n−1) + q·a_(n−2)."""
    if len(values) < 5:
        return None
    p, q = sym('p'), sym('q')
    equations = [p * values[i + 1] + q * values[i] - values[i + 2] for i in range(2)]
    found = solve(equations, (p, q), dict=True)
    if not found or len(found[0]) < 2:
        return None
    p, q = found[0][p], found[0][q]
    if any(p * values[i + 1] + q * values[i] != values[i + 2] for i in range(len(values) - 2)):
        return None

    def part(number, name):
        size = abs(number)
        return ('-' if number < 0 else '+') + ('' if size == 1 else L(size) + r'\,') + name if number != 0 else ''

    formula = (part(p, 'a_{n-1}') + part(q, 'a_{n-2}')).removeprefix('+')
    text = 'an = ' + formula.replace(r'\,', '*').replace('a_{n-1}', 'a(n-1)').replace('a_{n-2}', 'a(n-2)')
    return (
        formula,
        text,
        p * values[-1] + q * values[-2],
        [
            step(
                'Relación entre términos',
                formula,
                'Cada término sale de los dos anteriores; se comprueba con todos los que se dieron.',
            ),
        ],
    )
