"""The conditions of a differential equation, and the constants that meet them."""

import math

import sympy as sp
from sympy import S
from sympy.simplify.fu import TR1, TR2

from tv_board import rows
from tv_core import UserError, same_value, simplest, spoken, sym, to_latex as L, value_at
from tv_corners import plain_around
from tv_equations import solve_equation
from tv_ode_check import put_in, reach_of
from tv_ode_form import conditions_of
from tv_ode_joined import go_on
from tv_ode_reduction import isolated
from tv_ode_separable import zeros_of
from tv_ode_solutions import (
    GENERAL,
    PARTICULAR_FORM,
    PATIENCE,
    C,
    counter_of,
    derivatives,
    in_few_waves,
    members,
    said,
    without_bars,
)
from tv_patience import within
from tv_solutions import OR, Unknown, equation
from tv_values import exact_at, has_value

ARCS = (sp.asin, sp.acos, sp.atan, sp.acot)
ONE_CONSTANT = 'Constante'
NOT_FOUND = 'No encontré una solución que cumpla las condiciones.'


def apply_conditions(solutions, ode, form):
    """Turns the general solution into the particular one."""
    x, y, wanted = form.x, form.y, conditions_of(ode)
    if solutions.parametric:
        _fix_parametric(solutions, wanted, form)
        return
    if solutions.implicit:
        _fix_implicit(solutions, wanted, x, y)
        return
    places = {point for _, point, _ in wanted}
    arcs = [arc for value in solutions.explicit for arc in value.atoms(*ARCS) if not arc.has(*solutions.constants)]
    if len(places) > 1 or not all(has_value(arc.args[0].subs(x, place)) for arc in arcs for place in places):
        go_on(solutions, ode)
    solutions.explicit = [_from_the_start(value, {x: wanted[0][1]}) for value in solutions.explicit]
    singular = _singular_through(solutions, wanted, x)
    for value in [*solutions.explicit, *([] if singular else _other_branches(solutions.explicit, wanted[0][2]))]:
        choices = _constants_for(value, solutions.constants, wanted, x)
        choices = [one for one in choices if _starts_well(value.subs(one), ode, wanted[0][1])]
        if not choices:
            continue
        found, others = choices[0], choices[1:] if solutions.many_through_a_point else []
        if value not in solutions.explicit:
            why = (
                'La función arco da un solo ángulo, y la condición pide otro con la misma razón.'
                if value.has(*ARCS)
                else 'Con el signo contrario también es solución, y es la que pide la condición.'
            )
            solutions.add('Elegir la rama', equation(y, value), why)
        lines, starts = [], []
        for order, point, target in wanted:
            here = _at_start(derivatives(value, x, order)[-1], x, point)
            if not all(map(_has_size, here.atoms(sp.Integral))):
                raise UserError(NOT_FOUND)
            starts.append(here)
            lines.append(rf'{L(y)}{chr(39) * order}\left({L(point)}\right) = {L(sp.expand(here))} = {L(target)}')
        if len(starts) == len(solutions.constants) and len({point for _, point, _ in wanted}) > 1:
            solutions.nonzero = _without_powers(sp.Matrix(starts).jacobian(solutions.constants).det())
        answers = r',\quad '.join(equation(letter, found[letter]) for letter in solutions.constants if letter in found)
        answers += ''.join(OR + equation(C, other[C]) for other in others)
        if len(lines) > 1 or not lines[0].endswith(answers):
            lines.append(answers)
        why = (
            'Las condiciones se imponen a la suma y_h + y_p, no solo a la homogénea.'.replace('y_', f'{y}_')
            if any(s['title'] == PARTICULAR_FORM for s in solutions.steps)
            else None
        )
        if solutions.steps and solutions.steps[-1]['title'] == GENERAL and len(solutions.steps) > 5:
            solutions.steps.pop()
        solutions.add('Constantes' if len(found) > 1 else ONE_CONSTANT, rows(*lines), why)
        final = _tidy(value.subs(found, simultaneous=True))
        if final.has(sp.cot) and not value.has(sp.cot):  # tan(x − π/4) turns into −cotan(x + π/4) by itself
            final = final.replace(sp.cot, lambda angle: -sp.tan(sp.expand(angle - sp.pi / 2), evaluate=False))
        missing = [letter for letter in solutions.constants if final.has(letter)]
        if missing:
            solutions.warnings.append('Las condiciones no bastan para fijar todas las constantes.')
        points = [point for _, point, _ in wanted]
        place = within(PATIENCE, lambda: None if missing else _break_between(final, x, form.order, points))
        if place is not None:
            beside = f'a los dos lados de {x} = {spoken(place)}'
            raise UserError(f'Las condiciones están {beside}, y la solución no llega de uno al otro.')
        solutions.explicit = [final, *(_tidy(value.subs(other)) for other in others)]
        solutions.singular = [one for one in singular if one != final]
        if solutions.singular or others:
            solutions.warnings.append('La solución no es única: por ese punto pasan varias.')
        return
    if singular:
        solutions.explicit, solutions.singular = singular[:1], []
        solutions.add('Solución', said(solutions, y), 'Ningún valor de C sirve, pero esta solución, que quedó aparte, cumple la condición.')
        return
    raise UserError('Ninguna solución cumple las condiciones.' if _has_them_all(solutions, ode, form) else NOT_FOUND)


def _has_them_all(solutions, ode, form):
    """Whether the family certainly holds every solution that reaches all the conditions.

    That is so where it is linear and neither the equation nor the family breaks between them.
    """
    x, wanted = form.x, conditions_of(ode)
    is_linear = all(sp.diff(value, letter, 2) == 0 for value in solutions.explicit for letter in solutions.constants)
    if not (form.linear and is_linear) or form.letters or any(value.free_symbols for _, *pair in wanted for value in pair):
        return False
    first, *_, last = sorted((point for _, point, _ in wanted), key=float) * 2
    *others, leading = form.linear.coefficients
    below = sp.denom(sp.together(sp.Add(*(part / leading * sp.Dummy() for part in (*others, form.linear.g)))))
    breaks = members(zeros_of(below, x), range(-99, 100))
    is_regular = not any(zero.is_comparable and first <= zero <= last for zero in breaks)
    if first == last and is_regular and len(wanted) <= form.order:
        return False  # there certainly is one
    if first != last and not is_regular:
        return False
    some = {letter: sp.Rational(3 + 2 * at, 7) for at, letter in enumerate(solutions.constants)}
    for value in (one.subs(some) for one in solutions.explicit):
        reach = reach_of(value, put_in(value, ode), ode, first)
        if first != last and (reach is None or reach.high is not None and reach.high[1] < last):
            return False
    return True


def _has_size(integral):
    """Whether an open integral between two conditions meets no pole, and numbers find it soon."""
    if integral.free_symbols or len(integral.limits[0]) < 3:
        return True
    letter, *ends = integral.limits[0]
    low, high = sorted(map(float, ends))
    poles = members(zeros_of(sp.denom(sp.together(TR2(TR1(integral.function)))), letter), range(-99, 100))
    meets_one = any(pole.is_comparable and low - 1e-9 <= pole <= high + 1e-9 for pole in poles)
    return not meets_one and within(PATIENCE, lambda: integral.evalf(5)) is not None


def _without_powers(determinant):
    """What is 0 for the same letters, as short as it gets: of e⁻ᵏ − eᵏ, 1 − e²ᵏ."""
    total = sp.powsimp(sp.expand(determinant))
    first = sp.Add.make_args(total)[0]
    powers = [part for part in sp.Mul.make_args(first) if part != 0 and not part.as_base_exp()[0].free_symbols]
    return sp.factor_terms(in_few_waves(sp.powsimp(sp.expand(total / sp.Mul(*powers)))))


def _break_between(value, x, order, points):
    """A place between the points that the solution does not cross, as 0 with 1/x, √x and ln|x|; None without one."""
    ends = sorted(float(point) for point in points if point.is_comparable)
    if len({*ends}) < 2 or value.has(sp.Integral):
        return None
    highest = TR2(TR1(derivatives(without_bars(value), x, order)[-1]))  # in sines and cosines
    poles = {S.Zero, *members(zeros_of(sp.denom(sp.together(highest)), x), range(-99, 100))}
    letters = sorted(value.free_symbols - {x}, key=str)
    last = derivatives(value, x, order - 1)[-1].subs({letter: sp.Rational(7 + 4 * at, 5) for at, letter in enumerate(letters)})
    inside = (place for place in poles if place.is_comparable and ends[0] < place < ends[-1])
    return next((place for place in inside if not _is_steady_at(last, x, place)), None)


def _is_steady_at(value, x, place):
    """Whether it comes to the same number from both sides. With x·ln|x| it does, though that has no value at 0."""
    steps = (sp.Rational(sign, 10**digits) for sign in (1, -1) for digits in (6, 12))
    first, *others = (complex(value.subs(x, place + step).evalf(15)) for step in steps)
    return all(abs(height - first) < 1e-3 * (1 + abs(first)) for height in others)


def _singular_through(solutions, wanted, x):
    """The solutions outside the family that fulfil the conditions."""
    found = []
    for value in (one for each in solutions.singular for one in _members_through(each, solutions.constants, wanted, x)):
        if value.has(*solutions.constants):
            found += [value.subs(one) for one in _constants_for(value, solutions.constants, wanted, x)]
        elif all(derivatives(value, x, order)[-1].subs(x, point) == target for order, point, target in wanted):
            found.append(value)
    return found


def _members_through(value, constants, wanted, x):
    """Of a solution with an integer, those for which a condition holds; any other as it is."""
    n = counter_of(value)
    if n is None:
        return [value]
    for order, point, target in wanted:
        gap = derivatives(value, x, order)[-1].subs(x, point) - target
        if gap.has(n) and not gap.has(*constants):
            return [value.subs(n, count) for count in isolated(gap, n) if count.is_Integer]
    return []


def _fix_parametric(solutions, wanted, form):
    """The equation gives the slopes at the point, and each slope its C."""
    x, y, p = form.x, form.y, form.slope_letter
    point, target = _only_condition(wanted, x, y)
    (curve,) = solutions.parametric
    slopes = zeros_of(form.zero.subs({x: point, form.slots[0]: target, form.slots[1]: p}), p)
    pairs = [(slope, c) for slope in slopes if not counter_of(slope) for c in isolated(curve[0][1].subs(p, slope) - point, C) if c.is_real]
    solutions.singular = _singular_through(solutions, wanted, x)
    if not pairs and not solutions.singular:
        raise UserError(NOT_FOUND)
    values = dict.fromkeys(c for _, c in pairs)
    solutions.parametric = [tuple((name, side.subs(C, c)) for name, side in curve) for c in values]
    if pairs:
        lines = (rf'{equation(p, slope)} \;\Rightarrow\; {equation(C, c)}' for slope, c in pairs)
        solutions.add(ONE_CONSTANT, rows(*lines), f'En el punto dado, la ecuación da {p}; y {x}({p}) da entonces C.')


def _only_condition(wanted, x, y):
    if len(wanted) != 1 or wanted[0][0] != 0:
        raise UserError(f'Para una ecuación de primer orden basta una condición: {y}({x}₀) = {y}₀.')
    return wanted[0][1:]


def _other_branches(values, target):
    """What may reach the target: the other angles with the same ratio where y is an arc function, −y where it is a root."""
    yield from (-value for value in values if value.is_Pow and not value.exp.is_integer)
    height = value_at(target, {})
    for value in values if isinstance(height, (int, float)) else ():
        for arc in value.atoms(*ARCS):
            scale = sp.expand(value).coeff(arc)
            if scale.is_number and scale != 0:
                turns = round(height / float(scale * sp.pi))
                yield from (
                    value.subs(arc, side * arc + sp.pi * k) for k in range(turns - 1, turns + 2) for side in (1, -1)
                )


def _starts_well(value, ode, point):
    """Whether it fulfils the equation beside the condition's point: of (1 ± x/2)², only one solves y′ = √y."""
    start = value_at(point, {})
    if value.has(sp.Integral) or value.free_symbols - {ode.variable} or start is None:
        return True
    pairs = [[value_at(side, {ode.variable: start + step}) for side in put_in(value, ode)] for step in (0.01, -0.01)]
    agree = [abs(a - b) <= 1e-6 * max(1e-3, abs(a), abs(b)) for a, b in pairs if None not in (a, b)]
    return any(agree) or not agree


def _from_the_start(value, starts):
    """An integral left as it is begins where the condition puts its letter, and is 0 there."""
    s = next(sym(name) for name in 'srq' if sym(name) not in starts)

    def begun(integral):
        letter = integral.limits[0][0]
        return sp.Integral(integral.function.subs(letter, s), (s, starts[letter], letter))

    return value.replace(lambda part: isinstance(part, sp.Integral) and part.limits[0][0] in starts and len(part.limits[0]) == 1, begun)


def _at_start(value, x, point):
    here = value.subs(x, point)
    return here.replace(
        lambda part: isinstance(part, sp.Integral) and len({*part.limits[0][1:]}) == 1, lambda part: S.Zero
    )


def _constants_for(value, letters, wanted, x):
    """Each choice of the constants that fulfils the conditions."""
    if not wanted:
        return [{}]
    equations = []
    for order, point, target in wanted:
        here = _at_start(derivatives(value, x, order)[-1], x, point)
        if here.has(S.NaN, S.ComplexInfinity, S.Infinity, S.NegativeInfinity):
            raise UserError(f'La solución general no está definida en {x} = {spoken(point)}.')
        equations.append(sp.expand(here - target))
    if all(side.is_polynomial(*letters) and sp.Poly(side, *letters).total_degree() <= 1 for side in equations):
        matrix, right = sp.linear_eq_to_matrix(equations, *letters)
        if len(letters) == 2 == len(equations) and len({point for _, point, _ in wanted}) == 1 and matrix.has(sp.sin, sp.cos):
            # What linsolve leaves fills pages; the determinant is that of Wronski, where sines and cosines meet as 1.
            found = [[sp.trigsimp(sp.expand(part)) / sp.trigsimp(sp.expand(matrix.det())) for part in matrix.adjugate() * right]]
        else:
            found = sp.linsolve(equations, *letters)
        if not found:
            return []
        values = dict(zip(letters, next(iter(found))))
        return [{letter: simplest(sp.radsimp(item)) for letter, item in values.items() if item != letter}]
    if len(letters) == 1:
        roots = solve_equation(equations[0], S.Zero, Unknown(letters[0]), depth=1).roots
        roots = [root.subs(Unknown.n, 0) for root in roots]  # any turn gives the same solution
        gaps = {root: [side.subs(letters[0], root) for side in equations] for root in roots}
        good = [
            root
            for root, left in gaps.items()
            if not sp.Tuple(*left).has(S.ComplexInfinity, S.NaN) and all(abs(value_at(gap, {}) or 0) < 1e-9 for gap in left)
        ]
        return [{letters[0]: root} for root in good]
    for at, side in enumerate(equations):
        own = [letter for letter in letters if side.has(letter)]
        if len(own) == 1:  # y′(0) gives C₁, and y(0) then C₂
            rest, others = [letter for letter in letters if letter not in own], wanted[:at] + wanted[at + 1 :]
            try:
                choices = _constants_for(value, own, wanted[at : at + 1], x)
                return [one | more for one in choices for more in _constants_for(value.subs(one), rest, others, x)]
            except UserError:
                continue
    try:
        found = within(PATIENCE, lambda: sp.solve(equations, letters, dict=True), [])
    except (NotImplementedError, TypeError):
        return []
    # SymPy passes over an equation that it finds impossible, as arctan C₁ = π/2.
    return [one for one in found if all(same_value(side.subs(one), S.Zero) is not False for side in equations)]


def _fix_implicit(solutions, wanted, x, y):
    point, target = _only_condition(wanted, x, y)
    solutions.implicit = tuple(_from_the_start(side, {x: point, y: target}) for side in solutions.implicit)
    left, right = (_at_start(exact_at(side, {x: point, y: target}), x, point) for side in solutions.implicit)
    begun = (part for side in solutions.implicit for part in side.atoms(sp.Integral))
    begins = all(has_value(part.function.subs(*part.limits[0][:2])) for part in begun if len(part.limits[0]) == 3)
    is_defined = begins and (left - right).has(C) and has_value(left - right)
    roots = solve_equation(left, right, Unknown(C), depth=1).roots if is_defined else []
    if not roots:
        if singular := _singular_through(solutions, wanted, x):
            solutions.explicit, solutions.implicit, solutions.singular = singular[:1], None, []
            return
        raise UserError(NOT_FOUND)
    solutions.add(
        ONE_CONSTANT,
        rf'{equation(left, right)} \;\Rightarrow\; {equation(C, roots[0])}',
        f'Se sustituye {x} = {spoken(point)}, {y} = {spoken(target)}.',
    )
    left, right = (_tidy(side.subs(C, roots[0])) for side in solutions.implicit)
    if _is_lone_point(left - right, x, y, point, target):
        raise UserError(NOT_FOUND)
    solutions.singular = []
    solutions.implicit = (left, right)
    branch = _branch_through(left - right, x, y, point, target)
    if branch is not None:
        value, several = branch
        if solutions.steps[-1]['title'] == ONE_CONSTANT and several and left.is_Add:
            solutions.add('Sustituir C', said(solutions, y))
        solutions.explicit, solutions.implicit = [value], None
        why = f'Salen varias soluciones, y solo esta cumple {y}({spoken(point)}) = {spoken(target)}.'
        solutions.add(f'Despejar {y}', said(solutions, y), why if several else None)


def _is_lone_point(relation, x, y, point, target):
    """Whether no curve leaves the point, as with x² + y² = 0: all around it the relation has one sign, and keeps off 0."""
    if relation.free_symbols | point.free_symbols | target.free_symbols != {x, y} or relation.has(sp.Integral):
        return False
    a, b = float(point), float(target)
    ring = [value_at(relation, {x: a + math.cos(turn) / 100, y: b + math.sin(turn) / 100}) for turn in range(100)]
    sizes = [value for value in ring if isinstance(value, (int, float))]
    return len(sizes) == 100 and min(sizes) * max(sizes) > 0 and min(map(abs, sizes)) > 0.01 * max(map(abs, sizes))


def _branch_through(relation, x, y, point, target):
    """(y from relation = 0, whether there were others) for the one branch through the point; None without a short one."""
    above = sp.numer(sp.together(relation))
    if relation.has(sp.Integral) or above.is_polynomial(y) and len(sp.Poly(above, y).terms()) > 2 < sp.degree(above, y):
        return None
    try:
        plain = plain_around(relation, {x: point, y: target}) if not relation.has(sp.Abs(x)) else None
        branches = within(PATIENCE, lambda: sp.solve(plain or relation, y), [])
    except (NotImplementedError, ValueError, TypeError):
        return None
    gaps = [value_at((branch.subs(x, point) - target), {}) for branch in branches]
    through = [branch for branch, gap in zip(branches, gaps) if gap is not None and abs(gap) < 1e-9]
    if len(through) != 1 or through[0].has(sp.LambertW, sp.I, sp.Piecewise) or through[0].count_ops() > 30:
        return None
    return through[0].replace(lambda part: part.is_Mul, _under_one_root), len(branches) > 1


def _under_one_root(product):
    roots = [part for part in product.args if part.is_Pow and part.exp == S.Half and part.free_symbols]
    radicand = sp.Mul(*(root.base for root in roots))
    above, below = sp.fraction(radicand)
    if above.is_negative:
        above, below = -above, -below
    return product / sp.Mul(*roots) * sp.sqrt(sp.expand(above)) / sp.sqrt(sp.expand(below))


def _tidy(expression):
    """The solution with its constants in place, in the shorter of its forms."""
    forms = (expression, sp.expand(expression), simplest(expression))
    short = min(forms, key=lambda form: (form.count_ops(), len(str(form))))
    # 2e·eˣ, from y(−1) = 2, is 2eˣ⁺¹.
    has_plain_power = any(not power.free_symbols for power in short.atoms(sp.exp, type(sp.E)))
    return sp.powsimp(short, combine='exp') if has_plain_power else short
