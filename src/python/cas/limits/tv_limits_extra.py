"""The tools around limits: the proof of sen x / x, asymptotes, discontinuities and the ε-δ definition."""

import math

from sympy import (
    Abs,
    Add,
    ComplexRootOf,
    Dummy,
    FiniteSet,
    Heaviside,
    ImageSet,
    Integer,
    Min,
    Piecewise,
    Poly,
    Pow,
    Rational,
    S,
    Union,
    cancel,
    ceiling,
    cos,
    cot,
    csc,
    expand,
    factor,
    floor,
    frac,
    fraction,
    log,
    nan,
    oo,
    sec,
    sign,
    simplify,
    sin,
    solveset,
    tan,
    together,
)
from sympy.core.relational import Relational

from tv_board import equal, rows
from tv_core import UserError, parse, result, spoken, step, to_text, typed_latex, value_at, variable_of
from tv_core import to_latex as L
from tv_limit_values import Way
from tv_limits import agrees, answer, by_sympy, narrowed, read_limit, work_out
from tv_patience import within


MOST_POINTS = 8


def steps(request):
    """A worked limit; sen x / x with its proof."""
    f, way, shown = read_limit(request)
    reply = answer(f, way, shown)
    if f == sin(way.x) / way.x and way.a == 0:
        reply['steps'] = _sine_proof(way, shown.latex)
    return reply


def _sine_proof(way, quotient):
    x = L(way.x)
    name = str(way.x)
    sides = {
        '+': step(
            'Límite por la derecha',
            equal(way.only('+').lim(quotient), '1'),
            f'cos {name} tiende a 1: la función queda atrapada entre 1 y 1 (teorema del emparedado).',
        ),
        '-': step(
            'Límite por la izquierda',
            equal(way.only('-').lim(quotient), '1'),
            f'Al cambiar {name} por −{name} el cociente no cambia: la gráfica es simétrica.',
        ),
    }
    proof = [
        step(
            'Indeterminación 0/0',
            rf'{quotient} \to \left[\frac{{0}}{{0}}\right]',
            'No hay nada que factorizar: se acota la función entre otras dos.',
        ),
        step(
            'Comparar áreas',
            rf'\sin {x} < {x} < \tan {x}',
            f'Para 0 < {name} < π/2, en el círculo de radio 1: el triángulo cabe en el sector, y el sector en el triángulo de la '
            'tangente.',
        ),
        step(
            'Despejar el cociente',
            rf'\cos {x} < {quotient} < 1',
            f'Se divide entre sen {name}, que es positivo, y se invierten las fracciones.',
        ),
        sides['+'],
    ]
    if way.side == '+':
        return proof
    proof.append(sides['-'])
    if way.side == '-':
        return proof
    table = rf'\begin{{array}}{{c|cc}}{x} & \pm 0.1 & \pm 0.01\\ \hline {quotient} & 0.99833 & 0.99998\end{{array}}'
    return [
        *proof,
        step('Tabla de valores', table, 'No demuestra nada, pero avisaría de un error.'),
        step('Conclusión', equal(way.lim(quotient), '1'), 'El límite existe solo si ambos laterales coinciden.'),
    ]


def _read_function(request):
    text = request.get('expr') or ''
    f = parse(text)
    if not hasattr(f, 'is_Add') or f.is_Relational or getattr(f, 'is_Matrix', False):
        raise UserError('Escribe una función, como (x^2+1)/(x-1).')
    x = variable_of(request, f)
    if f.free_symbols - {x}:
        raise UserError(f'La función solo puede depender de {x}.')
    return text, f, x


def one_sided(f, way):
    """The limit from one side: a value, nan when there is none, None when f has no values there or it cannot be found."""
    real, _ = narrowed(f, way)
    if real is None:
        return None
    value, _ = work_out(f, way)
    if value is None or not agrees(f, way, value):
        value, _ = by_sympy(f, way)
    return value


# Asymptotes


def asymptotes(request):
    text, f, x = _read_function(request)
    told, found = [], []
    points, more = candidates(text, x)
    if points:
        told.append(
            step(
                'Puntos sospechosos',
                r',\quad '.join(f'{L(x)} = {L(point)}' for point in points),
                'Una asíntota vertical solo puede estar donde la función deja de estar definida.',
            )
        )
    for point in points:
        sides = {side: one_sided(f, Way(x, point, side)) for side in '-+'}
        infinite = {side: value for side, value in sides.items() if value is not None and value.is_infinite}
        lines = [
            equal(Way(x, point, side).lim('f'), L(value)) for side, value in sides.items() if value not in (None, nan)
        ]
        if infinite:
            found.append((x, point))
            told.append(
                step(f'Asíntota vertical {x} = {spoken(point)}', rows(*lines), 'Algún límite lateral es infinito.')
            )
        elif lines:
            told.append(
                step(
                    f'En {x} = {spoken(point)} no hay', rows(*lines), 'Los límites son finitos: es un hueco o un salto.'
                )
            )
    ends = {goal: _line_at(f, x, goal) for goal in (oo, -oo)}
    if ends[oo] and ends[oo] == ends[-oo]:
        told.append(_told_line(*ends[oo], x, r'\pm\infty', 'en ±∞'))
    else:
        told += [_told_line(*end, x, L(goal), f'en {spoken(goal)}') for goal, end in ends.items() if end]
    lines = list(dict.fromkeys(end[0] * x + end[1] for end in ends.values() if end and end[1] not in (None, nan)))
    shown = [f'{L(x)} = {L(point)}' for _, point in found] + [f'y = {L(line)}' for line in lines]
    listed = [f'x={to_text(point)}' for _, point in found] + [
        f'y={to_text(line.subs(x, parse("x")))}' for line in lines
    ]
    latex = r',\quad '.join(shown) or r'\text{No tiene asíntotas}'
    told.append(step('Asíntotas', latex))
    warnings = (
        [f'Hay infinitas asíntotas verticales: se dan las más cercanas a 0, y se repiten cada {spoken(more)}.']
        if more and found
        else []
    )
    return result(
        S.Zero,
        text='; '.join(listed) or 'ninguna',
        latex=latex,
        numeric=False,
        steps=told,
        warnings=warnings,
        inputLatex=f'f({L(x)}) = {typed_latex(text)}',
    )


def _line_at(f, x, goal):
    """Slope and height of the line that f approaches at ±∞; (limit, None) when there is none, None when f has no values there."""
    way = Way(x, goal)
    value = one_sided(f, way)
    if value is None:
        return None
    if value is nan or value.is_finite:
        return (value, None) if value is nan else (S.Zero, value)
    above, below = fraction(together(f))
    slope = one_sided(above / (below * x), way)
    if slope in (None, nan, 0) or slope.is_infinite:
        return value, None
    height = one_sided(_remainder(f, slope, x), way)
    return (value, None) if height in (None, nan) or height.is_infinite else (slope, height)


def _told_line(slope, height, x, goal, where):
    def limit(inside, value):
        shown = r'\lim_{' + f'{L(x)}\\to {goal}' + f'}} {inside}'
        return rf'{shown}\ \text{{no existe}}' if value is nan else equal(shown, L(value))

    if height is None:
        return step(f'Sin asíntota {where}', limit('f', slope), 'La función no se acerca a ninguna recta.')
    if slope == 0:
        return step(
            f'Horizontal {where}', limit('f', height), f'Límite finito: la recta y = {spoken(height)} es asíntota.'
        )
    part = L(abs(slope) * x)
    return step(
        f'Oblicua {where}',
        rows(
            'm = ' + limit(rf'\frac{{f}}{{{L(x)}}}', slope),
            'b = ' + limit(rf'\left(f{"-" if slope > 0 else "+"}{part}\right)', height),
        ),
        f'f no tiene límite finito: se prueba con una recta y = m{x} + b.',
    )


def _remainder(f, slope, x):
    """f − m·x, over one denominator when that is a fraction of polynomials."""
    rest = f - slope * x
    return together(expand(together(rest))) if rest.is_rational_function(x) else rest


# Where it can go wrong: the function is undefined, or jumps, where one of these vanishes.
SUSPECT = {
    log: lambda u: u,
    sign: lambda u: u,
    Heaviside: lambda u: u,
    Abs: lambda u: u,
    tan: cos,
    sec: cos,
    cot: sin,
    csc: sin,
}


def candidates(text, x):
    """Where the function as typed may be undefined or may jump, in order, and the period when they repeat for ever."""
    typed = parse(text, evaluate=False)
    sources = {power.base for power in typed.atoms(Pow) if power.exp.could_extract_minus_sign()}
    sources |= {SUSPECT[part.func](part.args[0]) for part in typed.atoms(*SUSPECT)}
    steps_of = [part.args[0] - whole for part in typed.atoms(floor, ceiling, frac) for whole in range(-2, 3)]
    points, period = set(), S.One if steps_of else None
    for source in [*sources, *steps_of]:
        own, every = zeros(source.doit(), x)
        points |= set(own)
        period = every or period
    for part in typed.atoms(Piecewise):
        for _, condition in part.args:
            points |= {side for relation in condition.atoms(Relational) for side in relation.args if side.is_number}
    points = sorted(points, key=lambda point: (abs(float(point)), float(point)))[
        : MOST_POINTS // 2 if period else MOST_POINTS
    ]
    return sorted(points, key=float), period


def zeros(f, x):
    """The real zeros of f (the ones closest to 0 when there is no end of them) and the distance at which they repeat."""
    if not f.has(x):
        return [], None
    found = within(1, lambda: solveset(f, x, S.Reals))
    parts = found.args if isinstance(found, Union) else [found]
    points, period, repeats = [], None, False
    for part in parts:
        if isinstance(part, FiniteSet):
            points += [point for point in part if point.is_number and point.is_real]
        elif isinstance(part, ImageSet) and len(part.lamda.variables) == 1:
            points += [simplify(part.lamda(Integer(n))) for n in range(-2, 3)]
            repeats = True
    if repeats:
        points.sort(key=float)
        period = min((simplify(b - a) for a, b in zip(points, points[1:])), key=float)
    return [point.evalf(10) if point.has(ComplexRootOf) else point for point in points], period


# Discontinuities


def discontinuities(request):
    text, f, x = _read_function(request)
    point = (request.get('point') or '').strip()
    if point:
        points, more = [parse(point)], None
        if not points[0].is_real:
            raise UserError('El punto debe ser un número real.')
    else:
        points, more = candidates(text, x)
    sections, listed, shown = [], [], []
    typed = parse(text, evaluate=False)
    for point in points:
        kind, told = _study(f, typed, x, point)
        if kind is None:
            continue
        if kind == 'continua' and not request.get('point'):
            continue
        sections.append({'title': f'En {x} = {spoken(point)}', 'steps': told})
        listed.append(f'x={to_text(point)}: {kind}')
        shown.append(rf'{L(x)} = {L(point)}:\ \text{{{kind}}}')
    warnings = [f'Se repiten cada {spoken(more)}: se dan los puntos más cercanos a 0.'] if more and listed else []
    steps = [one for section in sections for one in section['steps']] if len(sections) == 1 else []
    if not listed:
        latex = r'\text{continua en su dominio}'
        told = [
            step('Sin puntos sospechosos', latex, 'No hay denominadores que se anulen, ni logaritmos de 0, ni saltos.')
        ]
        return result(
            S.Zero,
            text='sin discontinuidades',
            latex=latex,
            numeric=False,
            steps=told,
            inputLatex=f'f({L(x)}) = {typed_latex(text)}',
        )
    return result(
        S.Zero,
        text='; '.join(listed),
        latex=r',\quad '.join(shown),
        numeric=False,
        warnings=warnings,
        steps=steps,
        sections=sections if len(sections) > 1 else None,
        inputLatex=f'f({L(x)}) = {typed_latex(text)}',
    )


def _study(f, typed, x, point):
    """The kind of point and the steps that show it; None for a point outside the closure of the domain."""
    value = _value_there(f, typed, x, point)
    sides = {side: one_sided(f, Way(x, point, side)) for side in '-+'}
    if all(side is None for side in sides.values()):
        return None, []
    told = [
        step(
            'Valor en el punto',
            rf'f({L(point)}) = {L(value)}' if value is not None else rf'f({L(point)})\ \text{{no existe}}',
        ),
        step(
            'Límites laterales',
            rows(
                *(
                    equal(Way(x, point, side).lim('f'), L(limit))
                    if limit not in (None, nan)
                    else rf'{Way(x, point, side).lim("f")}\ \text{{no existe}}'
                    for side, limit in sides.items()
                )
            ),
        ),
    ]
    left, right = sides.values()
    kind, why = _kind(left, right, value, point)
    told.append(
        step(
            'Es continua' if kind == 'continua' else f'Discontinuidad {kind}',
            rf'{L(x)} = {L(point)}:\ \text{{{kind}}}',
            why,
        )
    )
    return kind, told


def _kind(left, right, value, point):
    present = [side for side in (left, right) if side is not None]
    if nan in present:
        return 'esencial', 'Un límite lateral no existe, ni siquiera como infinito.'
    if any(side.is_infinite for side in present):
        return 'infinita', 'Algún límite lateral es infinito: hay una asíntota vertical.'
    if len(present) == 2 and simplify(left - right) != 0:
        return 'de salto', 'Los límites laterales son finitos, pero distintos.'
    if value is not None and simplify(present[0] - value) == 0:
        return 'continua', 'El límite existe y coincide con el valor de la función.'
    return 'evitable', f'El límite existe: basta con definir f({spoken(point)}) = {spoken(present[0])}.'


def _value_there(f, typed, x, point):
    """f at the point, read from the text as typed: (x² − 1)/(x − 1) has no value at 1 although it could be simplified."""
    if value_at(typed, {x: float(point)}) is None:
        return None
    value = f.subs(x, point)
    return simplify(value) if value.is_real else None


# The ε-δ definition


def epsilon_delta(request):
    text, f, x = _read_function(request)
    f = cancel(f) if f.is_rational_function(x) else f
    a, epsilon = parse(request.get('point') or '0'), parse(request.get('eps') or '1/10')
    if not a.is_number or not a.is_real or not epsilon.is_number or not epsilon.is_real or epsilon <= 0:
        raise UserError('Escribe un punto a y un ε mayor que 0.')
    way = Way(x, a)
    real, _ = narrowed(f, way)
    value = work_out(f, way)[0] if real == way else None
    if value is None or not agrees(f, way, value):
        value = by_sympy(f, way)[0] if real == way else None
    if value is None or value is nan or value.is_infinite:
        raise UserError(f'La función no tiene límite finito en {x} = {spoken(a)}: no hay ningún δ.')
    target = f'({L(value)})' if value.could_extract_minus_sign() else L(value)
    goal = rf'0 < |{L(x - a)}| < \delta \;\Rightarrow\; |f({L(x)})-{target}| < {L(epsilon)}'
    told = [
        step(
            'Límite',
            equal(way.lim_of(f), L(value)),
            f'Es el L que hay que encerrar entre L − ε y L + ε, con ε = {spoken(epsilon)}.',
        ),
        step('Qué se busca', goal),
    ]
    if not f.has(x):
        told.append(
            step('Cualquier δ sirve', equal(r'\delta', '1'), 'La función es constante: la diferencia es siempre 0.')
        )
        return result(S.One, latex=r'\delta = 1', steps=told, inputLatex=way.lim_of(f))
    delta = _by_factoring(f, x, a, value, epsilon, told)
    if delta is None:
        delta = _by_trial(f, x, a, value, epsilon, told)
    if delta is None:
        raise UserError('No se encontró un δ para ese ε.')
    return result(delta, latex=rf'\delta = {L(delta)}', steps=told, inputLatex=way.lim_of(f))


def _by_factoring(f, x, a, value, epsilon, told):
    """For a polynomial: |f − L| = |x − a|·|q(x)|, with q bounded near a."""
    if not f.is_polynomial(x) or not f.has(x):
        return None
    u = Dummy('u')
    difference = Poly(expand(f.subs(x, a + u) - value), u)
    bound = Add(*(abs(coefficient) for coefficient in difference.all_coeffs()[:-1]))
    gap, other = L(x - a), factor(cancel((f - value) / (x - a)))
    if difference.degree() == 1:
        delta = epsilon / bound
        told.append(step('Acotar la diferencia', equal(rf'|f({L(x)})-L|', rf'{L(bound) if bound != 1 else ""}|{gap}|')))
        share = r'\varepsilon' if bound == 1 else rf'\frac{{\varepsilon}}{{{L(bound)}}}'
        told.append(
            step(
                'Despejar δ',
                equal(r'\delta', share, L(delta)),
                f'Si |{spoken(x - a)}| < δ, la diferencia es menor que {"" if bound == 1 else spoken(bound) + "·"}δ = ε.',
            )
        )
        return delta
    delta = Min(1, epsilon / bound)
    told.append(step('Factorizar la diferencia', equal(rf'|f({L(x)})-L|', rf'|{gap}|\cdot|{L(other)}|')))
    told.append(
        step(
            'Acotar el otro factor',
            rf'|{gap}| < 1 \;\Rightarrow\; |{L(other)}| < {L(bound)}',
            'Se exige primero que δ ≤ 1, para que ese factor no crezca.',
        )
    )
    told.append(
        step(
            'Elegir δ',
            equal(r'\delta', rf'\min\left(1,\ \frac{{\varepsilon}}{{{L(bound)}}}\right)', L(delta)),
            f'Así |f(x) − L| < {spoken(bound)}·δ ≤ ε.',
        )
    )
    return delta


def _by_trial(f, x, a, value, epsilon, told):
    """The width within which sampled values stay close enough, rounded down."""
    centre, target, allowed = float(a), float(value), float(epsilon)

    def holds(delta):
        for part in range(1, 41):
            for point in (centre - delta * part / 40, centre + delta * part / 40):
                found = value_at(f, {x: point})
                if found is None or isinstance(found, complex) or abs(found - target) >= allowed:
                    return False
        return True

    delta = 1.0
    while not holds(delta):
        delta /= 2
        if delta < 1e-12:
            return None
    low, high = delta, 2 * delta
    for _ in range(20 if delta < 1 else 0):
        middle = (low + high) / 2
        low, high = (middle, high) if holds(middle) else (low, middle)
    digits = 1 - math.floor(math.log10(low))
    found = Rational(math.floor(low * 10**digits + 1e-9), 10**digits) if low < 1 else S.One
    told.append(
        step(
            'Buscar δ con valores',
            equal(r'\delta', L(found)),
            'Sin una fórmula sencilla, se comprueban muchos valores de x a los dos lados del punto y se redondea hacia abajo.',
        )
    )
    return found
