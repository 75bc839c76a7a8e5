"""The operation `dsolve`: reads a differential equation with its conditions, picks the method, finds the constants and checks."""

import sympy as sp
from sympy import S, Subs

from tv_board import rows
from tv_core import (
    UserError,
    read_ode,
    result,
    same_value,
    simplest,
    spoken,
    sym,
    to_latex as L,
    to_text,
    typed_latex,
    value_at,
)
from tv_corners import plain_around
from tv_domain import divisors
from tv_equations import solve_equation
from tv_laplace_steps import initial_value_problem, with_signals
from tv_ode_linear import constants
from tv_ode_reduction import isolated
from tv_ode_steps import PATIENCE, C, Solutions, derivatives, said, zeros_of
from tv_ode_types import fitting_types, plain_form, slope_letter
from tv_patience import within
from tv_solutions import OR, Unknown, equation, listed
from tv_values import has_value

# Types outside the classroom that SymPy recognises and solves soon; others can keep it busy for ever.
SOON = {
    1: ('1st_rational_riccati', 'linear_coefficients', 'separable_reduced'),
    2: ('2nd_linear_airy', '2nd_linear_bessel'),
}


_ARCS = (sp.asin, sp.acos, sp.atan, sp.acot)
NOT_FOUND = 'No encontré una solución que cumpla las condiciones.'
BRANCH = 'La solución vale en los tramos donde los dos lados de la ecuación tienen el mismo signo.'


def op_dsolve(request):
    """`expr`: the equation with its conditions, separated by commas; more conditions may stand in `ics`."""
    text, ics = with_signals(str(request.get('expr') or '')), str(request.get('ics') or '')
    ode = read_ode(text, ics)
    if ode.conditions and ode.equations[0].has(sp.DiracDelta(ode.variable)):
        return initial_value_problem(request)  # the conditions hold before the impulse, not halfway through it
    form = plain_form(ode)
    function, y = ode.functions[0].func, form.y
    typed = typed_latex(text + (f', {ics}' if ics.strip() else ''), {function.__name__: function})
    solutions, _ = solve_ode(ode, form, fitting_types(form))
    if solutions is None:
        raise UserError('No conozco un método que resuelva esta ecuación diferencial con fórmulas.')
    check(solutions, ode, y)
    if ode.conditions:
        apply_conditions(solutions, ode, form)
        check(solutions, ode, y)
    latex = conclude(solutions, ode, y)
    return result(
        sp.Tuple(),
        text=_text(solutions, y),
        latex=latex,
        numeric=False,
        inputLatex=typed,
        steps=solutions.steps,
        warnings=solutions.warnings,
        technique=solutions.technique,
    )


def conclude(solutions, ode, y):
    """The answer's LaTeX. The steps now end in it, and the warnings say what it takes for granted."""
    solutions.warnings += _provisos(solutions, ode, y)
    if any(side.has(sp.Integral) for side in [*solutions.explicit, *(solutions.implicit or ())]):
        solutions.warnings.append('Alguna integral no tiene primitiva conocida y se deja indicada.')
    latex = said(solutions, y)
    if solutions.steps[-1]['latex'] != latex:
        solutions.add('Solución', latex)
    return latex


def _provisos(solutions, ode, y):
    """What the formula leaves out: values of a letter by which it divides, and the other branches of an arc function."""
    x, equation_ = ode.variable, ode.equations[0]
    whole = sp.Tuple(*solutions.explicit, *(solutions.implicit or ()))
    needed = sorted(divisors(whole, x) - divisors(equation_, x), key=str)
    needed = [factor for factor in needed if not (solutions.roots_of_letters and factor.is_Symbol)]  # assumed positive
    said = [f'{spoken(factor)} ≠ 0' for factor in needed if factor.free_symbols <= equation_.free_symbols]
    warnings = [f'Vale si {listed(said)}.'] if said else []
    has_waves = any(wave.has(ode.functions[0]) for wave in equation_.atoms(sp.sin, sp.cos, sp.tan))
    if has_waves and any(arc.has(C) for arc in whole.atoms(*_ARCS)):
        warnings.append('Se da la rama principal: los demás ángulos con la misma razón dan otras soluciones.')
    return warnings


def solve_ode(ode, form, types):
    """The general solution by the first of the types that gives one, with that type; (None, None) when none does."""
    for kind in types:
        found = kind.solve(form)
        if found is not None:
            return _with_real_letters(found, form.letters), kind
    return _by_sympy(ode, form.y, form.order), None


def _with_real_letters(found, letters):
    back = {positive: letter for letter, positive in letters.items()}
    found.explicit = [value.subs(back) for value in found.explicit]
    found.singular = [value.subs(back) for value in found.singular]
    found.implicit = found.implicit and tuple(side.subs(back) for side in found.implicit)
    found.parametric = [tuple((name, value.subs(back)) for name, value in curve) for curve in found.parametric]
    if letters and found.roots_of_letters:
        found.warnings.append(
            f'Se supone que {listed([str(letter) for letter in sorted(letters, key=str)])} '
            f'{"son positivas" if len(letters) > 1 else "es positiva"}.'
        )
    return found


def _by_sympy(ode, y, order):
    """Types that are not taught step by step."""
    function, answers = ode.functions[0], None
    for hint in SOON.get(order, ()):
        try:
            answers = within(PATIENCE, lambda hint=hint: sp.dsolve(ode.equations[0], function, hint=hint))
            break
        except (NotImplementedError, ValueError, TypeError, IndexError, KeyError):
            continue
    if answers is None or sp.Tuple(*(answers if isinstance(answers, list) else [answers])).has(sp.I):
        return None
    answers = answers if isinstance(answers, list) else [answers]
    own = constants(order) if order > 1 else (C,)
    names = {sp.Symbol(f'C{i + 1}'): letter for i, letter in enumerate(own)}
    found = Solutions(technique='Método general', constants=own)
    if all(answer.lhs == function for answer in answers):
        found.explicit = [answer.rhs.subs(names) for answer in answers]
    elif len(answers) == 1:
        found.implicit = tuple(side.subs(names).subs(function, y) for side in answers[0].args)
    else:
        return None
    return found.add(
        'Sin método escolar',
        said(found, y),
        'No es de los tipos que se resuelven a mano en clase: se usa un método general.',
    )


# --- conditions ----------------------------------------------------------------------------------------------------


def _condition(side):
    """(order of the derivative, point) of y(0) or y′(0)."""
    if isinstance(side, Subs):
        return int(side.expr.derivative_count), side.point[0]
    return 0, side.args[0]


def conditions_of(ode):
    """Each condition as (order of the derivative, point, value)."""
    return sorted(
        ((*_condition(side), value) for side, value in ode.conditions.items()),
        key=lambda item: (item[0], str(item[1])),
    )


def apply_conditions(solutions, ode, form):
    """Turns the general solution into the particular one."""
    x, y, wanted = form.x, form.y, conditions_of(ode)
    if solutions.parametric:
        _fix_parametric(solutions, wanted, form)
        return
    if solutions.implicit:
        _fix_implicit(solutions, wanted, x, y)
        return
    solutions.explicit = [_from_the_start(value, wanted[0][1], x) for value in solutions.explicit]
    singular = _singular_through(solutions, wanted, x)
    for value in [*solutions.explicit, *([] if singular else _other_branches(solutions.explicit, wanted[0][2]))]:
        choices = _constants_for(value, solutions.constants, wanted, x)
        choices = [one for one in choices if _starts_well(value.subs(one), ode, wanted[0][1])]
        if not choices:
            continue
        found, others = choices[0], choices[1:] if solutions.many_through_a_point else []
        if value not in solutions.explicit:
            why = 'La función arco da un solo ángulo, y la condición pide otro con la misma razón.'
            solutions.add('Elegir la rama', equation(y, value), why)
        lines = []
        for order, point, target in wanted:
            here = _at_start(derivatives(value, x, order)[-1], x, point)
            lines.append(rf'{L(y)}{chr(39) * order}\left({L(point)}\right) = {L(sp.expand(here))} = {L(target)}')
        answers = r',\quad '.join(equation(letter, found[letter]) for letter in solutions.constants if letter in found)
        answers += ''.join(OR + equation(C, other[C]) for other in others)
        if len(lines) > 1 or not lines[0].endswith(answers):
            lines.append(answers)
        why = (
            'Las condiciones se imponen a la suma y_h + y_p, no solo a la homogénea.'.replace('y_', f'{y}_')
            if any(s['title'] == 'Forma de la particular' for s in solutions.steps)
            else None
        )
        if solutions.steps and solutions.steps[-1]['title'] == 'Solución general' and len(solutions.steps) > 5:
            solutions.steps.pop()
        solutions.add('Constantes' if len(found) > 1 else 'Constante', rows(*lines), why)
        final = _tidy(value.subs(found, simultaneous=True))
        missing = [letter for letter in solutions.constants if final.has(letter)]
        if missing:
            solutions.warnings.append('Las condiciones no bastan para fijar todas las constantes.')
        solutions.explicit = [final, *(_tidy(value.subs(other)) for other in others)]
        solutions.singular = [one for one in singular if one != final]
        if solutions.singular or others:
            solutions.warnings.append('La solución no es única: por ese punto pasan varias.')
        return
    if singular:
        solutions.explicit, solutions.singular = singular[:1], []
        solutions.add('Solución', said(solutions, y), 'Ningún valor de C sirve, pero esta solución, que quedó aparte, cumple la condición.')
        return
    is_linear = all(sp.diff(value, letter, 2) == 0 for value in solutions.explicit for letter in solutions.constants)
    raise UserError('Ninguna solución cumple las condiciones.' if is_linear and form.linear else NOT_FOUND)


def _singular_through(solutions, wanted, x):
    """The solutions outside the family that fulfil the conditions."""
    found = []
    for value in solutions.singular:
        if value.has(*solutions.constants):
            found += [value.subs(one) for one in _constants_for(value, solutions.constants, wanted, x)]
        elif all(derivatives(value, x, order)[-1].subs(x, point) == target for order, point, target in wanted):
            found.append(value)
    return found


def _fix_parametric(solutions, wanted, form):
    """The equation gives the slopes at the point, and each slope its C."""
    x, y, p = form.x, form.y, form.slope_letter
    point, target = _only_condition(wanted, x, y)
    (curve,) = solutions.parametric
    slopes = zeros_of(form.zero.subs({x: point, form.slots[0]: target, form.slots[1]: p}), p)
    pairs = [(slope, c) for slope in slopes for c in isolated(curve[0][1].subs(p, slope) - point, C) if c.is_real]
    solutions.singular = _singular_through(solutions, wanted, x)
    if not pairs and not solutions.singular:
        raise UserError(NOT_FOUND)
    values = dict.fromkeys(c for _, c in pairs)
    solutions.parametric = [tuple((name, side.subs(C, c)) for name, side in curve) for c in values]
    if pairs:
        lines = (rf'{equation(p, slope)} \;\Rightarrow\; {equation(C, c)}' for slope, c in pairs)
        solutions.add('Constante', rows(*lines), f'En el punto dado, la ecuación da {p}; y {x}({p}) da entonces C.')


def _only_condition(wanted, x, y):
    if len(wanted) != 1 or wanted[0][0] != 0:
        raise UserError(f'Para una ecuación de primer orden basta una condición: {y}({x}₀) = {y}₀.')
    return wanted[0][1:]


def _other_branches(values, target):
    """Where y is an arc function, the other angles with the same ratio that may reach the target."""
    height = value_at(target, {})
    for value in values if isinstance(height, (int, float)) else ():
        for arc in value.atoms(*_ARCS):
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
    pairs = [[value_at(side, {ode.variable: start + step}) for side in _put_in(value, ode)] for step in (0.01, -0.01)]
    agree = [abs(a - b) <= 1e-6 * max(1e-3, abs(a), abs(b)) for a, b in pairs if None not in (a, b)]
    return any(agree) or not agree


def _from_the_start(value, start, x):
    """An integral left as it is begins at the point of the condition, where it is 0."""
    s = sym('s' if x.name != 's' else 'r')
    return value.replace(
        lambda part: isinstance(part, sp.Integral) and len(part.limits[0]) == 1,
        lambda part: sp.Integral(part.function.subs(x, s), (s, start, x)),
    )


def _at_start(value, x, point):
    here = value.subs(x, point)
    return here.replace(
        lambda part: isinstance(part, sp.Integral) and part.limits[0][1:] == (point, point), lambda part: S.Zero
    )


def _constants_for(value, letters, wanted, x):
    """Each choice of the constants that fulfils the conditions."""
    equations = []
    for order, point, target in wanted:
        here = _at_start(derivatives(value, x, order)[-1], x, point)
        if here.has(S.NaN, S.ComplexInfinity, S.Infinity, S.NegativeInfinity):
            raise UserError(f'La solución no está definida en {x} = {spoken(point)}.')
        equations.append(sp.expand(here - target))
    if all(side.is_polynomial(*letters) and sp.Poly(side, *letters).total_degree() <= 1 for side in equations):
        found = sp.linsolve(equations, *letters)
        if not found:
            return []
        values = dict(zip(letters, next(iter(found))))
        return [{letter: simplest(sp.radsimp(item)) for letter, item in values.items() if item != letter}]
    if len(letters) == 1:
        roots = solve_equation(equations[0], S.Zero, Unknown(letters[0]), depth=1).roots
        good = [
            root
            for root in roots
            if all(
                value_at(side.subs(letters[0], root), {}) in (None, 0)
                or abs(value_at(side.subs(letters[0], root), {})) < 1e-9
                for side in equations
            )
        ]
        return [{letters[0]: root.subs(Unknown.n, 0)} for root in good]
    try:
        return within(PATIENCE, lambda: sp.solve(equations, letters, dict=True), [])
    except NotImplementedError:
        return []


def _fix_implicit(solutions, wanted, x, y):
    point, target = _only_condition(wanted, x, y)
    solutions.implicit = tuple(_from_the_start(side, point, x) for side in solutions.implicit)
    left, right = (_at_start(side.subs(y, target), x, point) for side in solutions.implicit)
    is_defined = (left - right).has(C) and has_value(left - right)
    roots = solve_equation(left, right, Unknown(C), depth=1).roots if is_defined else []
    if not roots:
        if singular := _singular_through(solutions, wanted, x):
            solutions.explicit, solutions.implicit, solutions.singular = singular[:1], None, []
            return
        raise UserError(NOT_FOUND)
    solutions.add(
        'Constante',
        rf'{equation(left, right)} \;\Rightarrow\; {equation(C, roots[0])}',
        f'Se sustituye {x} = {spoken(point)}, {y} = {spoken(target)}.',
    )
    left, right = (_tidy(side.subs(C, roots[0])) for side in solutions.implicit)
    solutions.singular = []
    solutions.implicit = (left, right)
    branch = _branch_through(left - right, x, y, point, target)
    if branch is not None:
        value, several = branch
        if solutions.steps[-1]['title'] == 'Constante' and several and left.is_Add:
            solutions.add('Sustituir C', said(solutions, y))
        solutions.explicit, solutions.implicit = [value], None
        why = f'Salen varias soluciones, y solo esta cumple {y}({spoken(point)}) = {spoken(target)}.'
        solutions.add(f'Despejar {y}', said(solutions, y), why if several else None)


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
    return min(
        (expression, sp.expand(expression), simplest(expression)), key=lambda form: (form.count_ops(), len(str(form)))
    )


# --- checking ------------------------------------------------------------------------------------------------------


def check(solutions, ode, y):
    """Puts the solutions into the equation at a few points; one that fails is refused. True when all could be tried."""
    x, function = ode.variable, ode.functions[0]
    left, right = ode.equations[0].args
    good = confirmed = True
    for value in [*solutions.explicit, *solutions.singular]:
        sides = _put_in(value, ode)
        agrees = None if value.has(sp.Integral) else same_value(*sides, 1e-6)
        confirmed &= agrees is not None
        if agrees and BRANCH not in solutions.warnings and _opposite_somewhere(*sides, x):
            solutions.warnings.append(BRANCH)
        if agrees is not False or _holds_on_one_side(*sides, x):
            continue
        if same_value(sides[0] ** 2, sides[1] ** 2, 1e-6):
            solutions.warnings += [BRANCH] if BRANCH not in solutions.warnings else []
        else:
            good = False
    s = sp.Dummy('s', real=True)
    sides = [side.xreplace({sp.Derivative(function, x): s}).xreplace({function: y}) for side in (left, right)]
    level = level_function(solutions.implicit) if solutions.implicit else None
    if level is not None and level.has(y):
        slope = -sp.diff(level, x) / sp.diff(level, y)
        good &= same_value(*(side.subs(s, slope) for side in sides), 1e-6) is not False
    for (_, along), (_, height) in solutions.parametric:
        p = slope_letter(ode)
        on_curve = {x: along, y: height, s: sp.diff(height, p) / sp.diff(along, p)}
        good &= same_value(*(side.subs(on_curve, simultaneous=True) for side in sides), 1e-6) is not False
    if not good:
        raise UserError('La solución que encontré no supera la comprobación en la ecuación.')
    return confirmed


def _opposite_somewhere(left, right, x):
    """(x/2 + 1)² solves y′ = √y only where it rises: further left, the two sides have opposite signs."""
    for at in (-7.3, 7.3):
        place = {letter: 1 for letter in sp.Tuple(left, right).free_symbols} | {x: at}
        one, other = value_at(left, place), value_at(right, place)
        if one and other and abs(one + other) + abs(one.imag) < 1e-9 * abs(one):
            return True
    return False


def _put_in(value, ode):
    """The two sides of the equation for that function."""
    x, function, sides = ode.variable, ode.functions[0], ode.equations[0].args
    order = max(part.derivative_count for part in sp.Tuple(*sides).atoms(sp.Derivative))
    parts = derivatives(value, x, order)
    slots = {sp.Derivative(function, (x, k)): parts[k] for k in range(order, 0, -1)} | {function: value}
    return [side.xreplace(slots) for side in sides]


def level_function(implicit):
    """F of the same curves written as F(x, y) = C; None when C is already fixed or does not stand alone."""
    relation = sp.expand(implicit[0] - implicit[1])
    if sp.diff(relation, C).has(C):
        relation = sp.expand(sp.numer(sp.together(implicit[0] - implicit[1])))
    factor = relation.coeff(C, 1)
    rest = sp.expand(relation - factor * C)
    return None if factor == 0 or rest.has(C, sp.Integral) else -rest / factor


def _holds_on_one_side(left, right, x):
    """Roots and powers may choose one branch: the solution must then hold wherever x > 0."""
    letters = sorted((left.free_symbols | right.free_symbols) - {x}, key=str)
    seen = 0
    for point in (0.31, 0.83, 1.7, 2.9, 4.3):
        values = {x: point, **{letter: 0.9 + 0.4 * i for i, letter in enumerate(letters)}}
        a, b = value_at(left, values), value_at(right, values)
        if a is None or b is None:
            continue
        if abs(a - b) > 1e-6 * max(1, abs(a), abs(b)):
            return False
        seen += 1
    return seen > 0


def _text(solutions, y):
    if solutions.implicit:
        parts = [f'{to_text(solutions.implicit[0])} = {to_text(solutions.implicit[1])}']
    else:
        parts = [f'{y} = {to_text(value)}' for value in solutions.explicit]
    parts += [', '.join(f'{name} = {to_text(value)}' for name, value in curve) for curve in solutions.parametric]
    return ' o '.join([*parts, *(f'{y} = {to_text(value)}' for value in solutions.singular)])
