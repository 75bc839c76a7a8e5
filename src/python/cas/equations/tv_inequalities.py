"""Inequalities with one unknown: of first degree by moving terms, the others by the signs between critical points."""

import sympy as sp
from sympy import Abs, Add, FiniteSet, Interval, Pow, S, Union, log

from tv_board import LINE, rows, width
from tv_core import UserError, same_value, simplest, spoken, to_latex as L, to_text, value_at
from tv_equations import solve_equation
from tv_root_checks import TRIGONOMETRIC, kernels
from tv_solutions import OR, Unknown, Way, in_order

SIGNS = {'<': '<', '<=': r'\le', '>': '>', '>=': r'\ge', '!=': r'\ne'}
FLIPPED = {'<': '>', '<=': '>=', '>': '<', '>=': '<='}


class Region(Way):
    """The steps to an inequality, and the set of numbers that fulfil it (one turn of it, when `period` is given)."""

    def __init__(self):
        super().__init__()
        self.set = S.EmptySet
        self.period = None


def solve_inequality(left, sign, right, unknown, brackets=False):
    x = unknown.symbol
    whole = sp.expand(left - right) if left.is_polynomial(x) and right.is_polynomial(x) else left - right
    if sign == '!=':
        return _different(left, right, unknown)
    if not whole.has(x) or (same_value(whole, whole.subs(x, x + S.Half)) and sp.simplify(whole).is_number):
        return _without_unknown(whole, sign, unknown)
    if whole.is_polynomial(x) and sp.degree(whole, x) == 1:
        return _first_degree(left, sign, right, unknown, brackets)
    if whole.free_symbols != {x}:
        raise UserError('Con letras en los coeficientes, el resultado depende de sus signos: dales un valor.')
    found = kernels(left, x) | kernels(right, x)
    bar = next((kernel for kernel in found if isinstance(kernel, Abs)), None)
    if len(found) == 1 and bar is not None:
        region = _absolute(whole, bar, sign, left, right, unknown)
        if region is not None:
            return region
    if found and all(isinstance(kernel, TRIGONOMETRIC) for kernel in found):
        return _by_turns(whole, sign, unknown)
    return _by_signs(left, right, whole, sign, unknown)


def region_latex(region, unknown):
    """2 < x ≤ 5, or several such pieces joined by «o»."""
    pieces = _pieces(region, unknown, L, SIGNS)
    if pieces is None:
        return r'\text{Sin solución en }\mathbb{R}'
    if region.period is not None:
        pieces[-1] += rf',\quad {L(unknown.n)}\in\mathbb{{Z}}'
    line = OR.join(pieces)
    return (
        line
        if width(line) <= LINE + 4
        else rows(*(piece + (r'\quad\text{o}' if piece != pieces[-1] else '') for piece in pieces))
    )


def region_text(region, unknown):
    """The same, as it would be typed: 2 < x <= 5."""
    pieces = _pieces(region, unknown, to_text, {sign: sign for sign in SIGNS})
    return '{}' if pieces is None else ' o '.join(pieces)


def _pieces(region, unknown, write, signs):
    x, found = write(unknown.symbol), region.set
    if found is S.EmptySet or found.is_empty:
        return None
    if found == S.Reals:
        return [rf'{x}\in\mathbb{{R}}' if write is L else f'{x} ∈ ℝ']
    if region.period is None:
        missing = sp.Complement(S.Reals, found)
        if isinstance(missing, FiniteSet):
            between = r',\quad ' if write is L else ', '
            return [between.join(f'{x} {signs["!="]} {write(point)}' for point in in_order(missing))]
    return [_piece(part, region, unknown, write, signs) for part in _parts(found)]


def _parts(found):
    parts = list(found.args) if isinstance(found, Union) else [found]
    flat = [FiniteSet(point) for part in parts if isinstance(part, FiniteSet) for point in part] + [
        part for part in parts if not isinstance(part, FiniteSet)
    ]
    return flat if len(flat) == 1 else sorted(flat, key=lambda part: float(part.inf))


def _piece(part, region, unknown, write, signs):
    x = write(unknown.symbol)
    if region.period is None:
        end = write
    else:
        turn = write(region.period * unknown.n)

        def end(start):
            return turn if start == 0 else f'{write(start)} + {turn}'

    if isinstance(part, FiniteSet):
        return f'{x} = {end(next(iter(part)))}'
    low, high = part.start, part.end
    if region.period is not None and float(low) > float(region.period) / 2 and float(high) > float(region.period):
        low, high = low - region.period, high - region.period
    below, above = (signs['<' if edge else '<='] for edge in (part.left_open, part.right_open))
    if low == -S.Infinity:
        return f'{x} {above} {end(high)}'
    if high == S.Infinity:
        return f'{x} {signs[">" if part.left_open else ">="]} {end(low)}'
    return f'{end(low)} {below} {x} {above} {end(high)}'


def _compare(value, sign):
    return {'<': value < 0, '<=': value <= 0, '>': value > 0, '>=': value >= 0}[sign]


def _end(region, unknown, title='Conclusión', why=None):
    return region.add(title, region_latex(region, unknown), why)


def _different(left, right, unknown):
    way = solve_equation(left, right, unknown)
    region = Region()
    region.steps, region.warnings = way.steps, way.warnings
    if any(root.free_symbols for root in way.roots):
        raise UserError('Resuelve primero la ecuación: las soluciones son todos los demás números.')
    region.set = sp.Complement(S.Reals, FiniteSet(*way.roots)) if way.roots else S.Reals
    return _end(region, unknown, 'Tomar los demás números', 'La desigualdad se cumple donde la ecuación no.')


def _without_unknown(whole, sign, unknown):
    whole = sp.simplify(whole)
    region = Region()
    if whole.free_symbols:
        raise UserError(f'{unknown.symbol} no aparece en la desigualdad.')
    true = bool(_compare(whole, sign))
    region.set = S.Reals if true else S.EmptySet
    region.add(
        'Simplificar',
        f'{L(whole)} {SIGNS[sign]} 0',
        f'{unknown.symbol} desaparece, y lo que queda es {"cierto" if true else "falso"} siempre.',
    )
    return _end(region, unknown)


def _first_degree(left, sign, right, unknown, brackets):
    x, region = unknown.symbol, Region()
    flat_left, flat_right = sp.expand(left), sp.expand(right)

    def say(title, a, b, why=None):
        region.add(title, f'{L(a)} {SIGNS[sign]} {L(b)}', why)

    if brackets or (flat_left, flat_right) != (left, right):
        say('Quitar paréntesis', flat_left, flat_right)
    scale = sp.ilcm(1, *(term.as_coeff_Mul()[0].q for side in (flat_left, flat_right) for term in Add.make_args(side)))
    if scale > 1:
        flat_left, flat_right = sp.expand(scale * flat_left), sp.expand(scale * flat_right)
        say(
            'Quitar denominadores',
            flat_left,
            flat_right,
            f'Se multiplica por {scale}, que es positivo: el signo de la desigualdad no cambia.',
        )
    a = flat_left.coeff(x, 1) - flat_right.coeff(x, 1)
    b = flat_right.coeff(x, 0) - flat_left.coeff(x, 0)
    if not a.is_number:
        raise UserError(f'El resultado depende del signo de {spoken(a)}: dale un valor.')
    if (flat_left, flat_right) != (a * x, b):
        say('Agrupar', a * x, b)
    bound = simplest(b / a)
    if a < 0:
        sign = FLIPPED[sign]
    if a != 1:
        say(
            f'Despejar {x}',
            x,
            bound,
            f'Se divide entre {spoken(a)}, negativo: la desigualdad se invierte.'
            if a < 0
            else f'Se divide entre {spoken(a)}, positivo: la desigualdad se conserva.',
        )
    if not region.steps:
        say(f'Despejar {x}', x, bound)
    region.set = {
        '<': Interval.open(-S.Infinity, bound),
        '<=': Interval(-S.Infinity, bound),
        '>': Interval.open(bound, S.Infinity),
        '>=': Interval(bound, S.Infinity),
    }[sign]
    return region


def _absolute(whole, bar, sign, left, right, unknown):
    """|A| < c lies between −c and c; |A| > c outside."""
    x = unknown.symbol
    factor, rest = whole.coeff(bar, 1), whole.coeff(bar, 0)
    if rest.has(x) or not factor.is_number or not bar.args[0].is_polynomial(x) or sp.degree(bar.args[0], x) != 1:
        return None
    value = simplest(-rest / factor)
    sign = FLIPPED[sign] if factor < 0 else sign
    region, inside = Region(), bar.args[0]
    if (left, right) != (bar, value):
        region.add('Despejar el valor absoluto', f'{L(bar)} {SIGNS[sign]} {L(value)}')
    within = sign in ('<', '<=')
    if value < 0 or (value == 0 and sign in ('<', '>=')):
        region.set = S.EmptySet if within else S.Reals
        return _end(region, unknown, why='Un valor absoluto nunca es negativo.')
    if within:
        region.add(
            'Quitar el valor absoluto',
            f'{L(-value)} {SIGNS[sign]} {L(inside)} {SIGNS[sign]} {L(value)}',
            'La distancia al 0 es menor: está entre los dos.',
        )
    else:
        region.add(
            'Quitar el valor absoluto',
            rf'{L(inside)} {SIGNS[FLIPPED[sign]]} {L(-value)}{OR}{L(inside)} {SIGNS[sign]} {L(value)}',
            'La distancia al 0 es mayor: está a un lado o al otro.',
        )
    slope, start = inside.coeff(x, 1), inside.coeff(x, 0)
    low, high = in_order([(-value - start) / slope, (value - start) / slope])
    strict = sign in ('<', '>')
    region.set = (
        Interval(low, high, strict, strict)
        if within
        else Union(Interval(-S.Infinity, low, True, strict), Interval(high, S.Infinity, strict, True))
    )
    return (
        region if region.steps[-1]['latex'] == region_latex(region, unknown) else _end(region, unknown, f'Despejar {x}')
    )


def critical_points(expression, unknown):
    """The ends of the pieces on which an expression is defined: zeros of denominators, of logarithms' arguments and of radicands."""
    x, edges = unknown.symbol, set()
    inner = Unknown(x)
    below = sp.denom(sp.together(expression))
    sources = [below] if below.has(x) else []
    for part in expression.atoms(log, Pow):
        inside = part.args[0]
        if inside.has(x) and (isinstance(part, log) or (part.exp.is_Rational and part.exp.q % 2 == 0)):
            sources.append(inside)
    for source in sources:
        edges.update(solve_equation(source, S.Zero, inner, depth=1).roots)
    return edges


def _by_signs(left, right, whole, sign, unknown):
    x, region = unknown.symbol, Region()
    shape = whole
    if right != 0:
        region.add(
            'Pasar todo a un lado',
            f'{L(whole)} {SIGNS[sign]} 0',
            'No se multiplica por el denominador: su signo no se conoce.'
            if kernels(whole, x) <= {x} and not whole.is_polynomial(x)
            else None,
        )
    if kernels(whole, x) <= {x}:
        above, below = sp.fraction(sp.together(whole))
        above, below = sp.factor(above), sp.factor(below)
        if below.has(x):
            shape = above / below
            if L(shape) != L(whole):
                region.add('Reunir en una fracción', f'{L(shape)} {SIGNS[sign]} 0')
        elif L(sp.factor(whole)) != L(whole):
            shape = sp.factor(whole)
            region.add('Factorizar', f'{L(shape)} {SIGNS[sign]} 0')
        numerator = above
    else:
        numerator = whole
    zeros = solve_equation(numerator, S.Zero, Unknown(x), depth=1)
    edges = critical_points(whole, unknown)
    points = in_order(_distinct([*zeros.roots, *edges]))
    if any(root.free_symbols for root in points):
        raise UserError('Esta desigualdad se repite sin fin, y no encontré su periodo.')
    if kernels(whole, x) > {x} or not kernels(whole, x) <= {x}:
        said = r',\quad '.join(
            f'{L(x)} {chr(92) + "approx" if point.has(sp.Float) else "="} {L(point)}' for point in points
        )
        if said:
            region.add(
                'Puntos críticos', said, 'Ahí se anula la diferencia de los dos lados, o deja de estar definida.'
            )
        if any(point.has(sp.Float) for point in points):
            region.warnings.append('Los extremos son valores aproximados.')
    ends = [-S.Infinity, *points, S.Infinity]
    heads, signs, chosen = [], [], []
    for low, high in zip(ends, ends[1:]):
        value = value_at(whole, {x: _between(low, high)})
        real = value is not None and not isinstance(value, complex) and _defined(whole, x, _between(low, high))
        heads.append(rf'({L(low)},{L(high)})')
        signs.append(('+' if value > 0 else '-' if value < 0 else '0') if real else r'\nexists')
        if real and _compare(value, sign):
            chosen.append(Interval.open(low, high))
    for point in points:
        value = value_at(whole, {x: float(point)}) if point not in edges or _defined(whole, x, point) else None
        if point in zeros.roots and value is not None:
            value = 0
        if (
            value is not None
            and not isinstance(value, complex)
            and abs(value) < 1e300
            and not _is_pole(whole, x, point)
            and _compare(value, sign)
        ):
            chosen.append(FiniteSet(point))
    region.set = Union(*chosen) if chosen else S.EmptySet
    table = rf'\begin{{array}}{{{"c" * len(heads)}}}{" & ".join(heads)}\\ \hline {" & ".join(signs)}\end{{array}}'
    why = 'El signo solo puede cambiar en los puntos críticos: basta probar un número de cada intervalo.'
    region.add('Estudiar el signo', table, why if points else 'No se anula nunca: tiene siempre el mismo signo.')
    return _end(region, unknown, 'Elegir los intervalos', _ends_note(points, region.set, sign))


def _ends_note(points, chosen, sign):
    if sign in ('<', '>') or not points or not all(point.is_number for point in points):
        return None
    inside = [point for point in points if chosen.contains(point) == True]  # noqa: E712 (a SymPy truth value)
    outside = [point for point in points if point not in inside]
    if len(inside) == 1 and len(outside) == 1:
        return f'El {spoken(inside[0])} entra, porque ahí se cumple la igualdad. El {spoken(outside[0])} no: la expresión no está definida.'
    return 'Los extremos entran, porque ahí se cumple la igualdad.' if inside and not outside else None


def _is_pole(whole, x, point):
    below = sp.denom(sp.together(whole))
    return below.has(x) and abs(value_at(below, {x: float(point)}) or 0) < 1e-12


def _distinct(points):
    kept = []
    for point in points:
        if not any(abs(float((point - other).evalf(17))) < 1e-12 for other in kept):
            kept.append(point)
    return kept


def _between(low, high):
    if low == -S.Infinity:
        return float(high) - 1 if high != S.Infinity else 0.3
    return float(low) + 1 if high == S.Infinity else (float(low) + float(high)) / 2


def _defined(whole, x, point):
    for part in whole.atoms(log, Pow):
        inside = part.args[0]
        if inside.has(x) and (isinstance(part, log) or (part.exp.is_Rational and part.exp.q % 2 == 0)):
            value = value_at(inside, {x: float(point)})
            if (
                value is None
                or isinstance(value, complex)
                or value < -1e-12
                or (isinstance(part, log) and value <= 1e-12)
            ):
                return False
    return True


def _by_turns(whole, sign, unknown):
    """Trigonometric: the signs over one period, repeated."""
    x, region = unknown.symbol, Region()
    if not all(
        part.args[0].is_polynomial(x) and sp.degree(part.args[0], x) == 1 for part in whole.atoms(*TRIGONOMETRIC)
    ):
        raise UserError('No encontré el periodo de esta desigualdad.')
    slopes = [abs(part.args[0].coeff(x, 1)) for part in whole.atoms(*TRIGONOMETRIC)]
    ratios = [slope / slopes[0] for slope in slopes]
    if not all(ratio.is_Rational for ratio in ratios):
        raise UserError('No encontré el periodo de esta desigualdad.')
    shared = slopes[0] * sp.Rational(
        sp.igcd(0, *(ratio.p for ratio in ratios)), sp.ilcm(1, *(ratio.q for ratio in ratios))
    )
    halves = whole.atoms(*TRIGONOMETRIC)
    period = sp.pi / shared if all(isinstance(part, (sp.tan, sp.cot)) for part in halves) else 2 * sp.pi / shared
    zeros = solve_equation(whole, S.Zero, unknown, depth=1).roots
    poles = []
    for part in halves:
        if isinstance(part, (sp.tan, sp.sec)):
            poles += solve_equation(sp.cos(part.args[0]), S.Zero, unknown, depth=1).roots
        elif isinstance(part, (sp.cot, sp.csc)):
            poles += solve_equation(sp.sin(part.args[0]), S.Zero, unknown, depth=1).roots
    inside = {}
    for root in [*zeros, *poles]:
        for count in range(-12, 13):
            point = sp.expand(root.subs(unknown.n, count)) if root.has(unknown.n) else root
            at = float(point.evalf(17))
            if -1e-9 <= at < float(period) - 1e-9 and not any(abs(at - other) < 1e-9 for other in inside):
                inside[at] = (point, root in poles)
    points = [inside[at] for at in sorted(inside)]
    if not points:
        value = value_at(whole, {x: 0.3})
        region.set = S.Reals if _compare(value, sign) else S.EmptySet
        return _end(region, unknown, why='La diferencia de los dos lados nunca se anula: tiene siempre el mismo signo.')
    region.add(
        'Puntos críticos',
        r',\quad '.join(f'{L(x)} = {L(point)}' for point, _ in points),
        f'Son los de un periodo, que mide {spoken(period)}.',
    )
    heads, signs, chosen = [], [], []
    closed = sign in ('<=', '>=')
    for at, (low, low_pole) in enumerate(points):
        high, high_pole = points[at + 1] if at + 1 < len(points) else (points[0][0] + period, points[0][1])
        value = value_at(whole, {x: _between(low, high)})
        heads.append(f'({L(low)},{L(high)})')
        signs.append('+' if value > 0 else '-')
        if _compare(value, sign):
            chosen.append(Interval(low, high, not closed or low_pole, not closed or high_pole))
    region.add(
        'Estudiar el signo',
        rf'\begin{{array}}{{{"c" * len(heads)}}}{" & ".join(heads)}\\ \hline {" & ".join(signs)}\end{{array}}',
        'El signo solo puede cambiar en esos puntos, y se repite en cada periodo.',
    )
    everywhere = len(chosen) == len(points) and closed and not any(pole for _, pole in points)
    if closed:
        chosen += [FiniteSet(point) for point, pole in points if not pole]
    region.set = Union(*chosen) if chosen else S.EmptySet
    region.period = period if chosen else None
    if everywhere:
        region.set, region.period = S.Reals, None
    return _end(region, unknown, 'Elegir los intervalos')


def solve_chain(relations, unknown):
    """Several inequalities that must all hold: 0 < x < 5, or x > 2 together with x² < 16."""
    if any(relation.rel_op not in SIGNS for relation in relations):
        raise UserError('Escribe una sola igualdad, o varias ecuaciones separadas por comas.')
    region, found = Region(), S.Reals
    for relation in relations:
        part = solve_inequality(relation.lhs, relation.rel_op, relation.rhs, unknown)
        if part.period is not None:
            raise UserError('Resuelve por separado las desigualdades trigonométricas.')
        region.add(
            'Resolver una parte' if relation is relations[0] else 'Resolver la otra parte',
            rf'{L(relation.lhs)} {SIGNS[relation.rel_op]} {L(relation.rhs)} \;\Rightarrow\; '
            rf'{region_latex(part, unknown)}',
        )
        region.warnings += part.warnings
        found = found.intersect(part.set)
    region.set = found
    return _end(region, unknown, 'Tomar lo común', 'Deben cumplirse todas a la vez.')
