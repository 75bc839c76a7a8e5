"""The operation `dsolve`: reads a differential equation with its conditions, picks the method, finds the constants and checks."""

import sympy as sp
from sympy import Add, S, Subs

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
from tv_ode_linear import LinearEquation, cauchy_euler, constant_coefficients, constants
from tv_ode_steps import PATIENCE, C, FirstOrder, Solutions, derivatives, first_order, primitive, said
from tv_patience import within
from tv_solutions import Unknown, equation, listed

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
    text, ics = str(request.get('expr') or ''), str(request.get('ics') or '')
    ode = read_ode(text, ics)
    if len(ode.equations) > 1 or len(ode.functions) > 1:
        raise UserError('Escribe una sola ecuación diferencial con una sola función.')
    function = ode.functions[0].func
    typed = typed_latex(text + (f', {ics}' if ics.strip() else ''), {function.__name__: function})
    solutions = solve_ode(ode)
    y = sym(ode.functions[0].func.__name__)
    _check(solutions, ode, y)
    if ode.conditions:
        _apply_conditions(solutions, ode, y)
        _check(solutions, ode, y)
    solutions.warnings += _provisos(solutions, ode, y)
    if any(side.has(sp.Integral) for side in [*solutions.explicit, *(solutions.implicit or ())]):
        solutions.warnings.append('Alguna integral no tiene primitiva conocida y se deja indicada.')
    latex = said(solutions, y)
    if solutions.steps[-1]['latex'] != latex:
        solutions.add('Solución', latex)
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


def _provisos(solutions, ode, y):
    """What the formula leaves out: values of a letter by which it divides, and the other branches of an arc function."""
    x, equation_ = ode.variable, ode.equations[0]
    whole = sp.Tuple(*solutions.explicit, *(solutions.implicit or ()))
    needed = sorted(divisors(whole, x) - divisors(equation_, x), key=str)
    needed = [factor for factor in needed if not (solutions.roots_of_letters and factor.is_Symbol)]  # assumed positive
    said = [f'{spoken(factor)} ≠ 0' for factor in needed if not factor.has(y, *solutions.constants)]
    warnings = [f'Vale si {listed(said)}.'] if said else []
    has_waves = any(wave.has(ode.functions[0]) for wave in equation_.atoms(sp.sin, sp.cos, sp.tan))
    if has_waves and any(arc.has(C) for arc in whole.atoms(*_ARCS)):
        warnings.append('Se da la rama principal: los demás ángulos con la misma razón dan otras soluciones.')
    return warnings


def solve_ode(ode):
    """The general solution of an equation that `read_ode` gave."""
    function, x = ode.functions[0], ode.variable
    y = sym(function.func.__name__)
    whole = ode.equations[0].lhs - ode.equations[0].rhs
    order = max((derivative.derivative_count for derivative in whole.atoms(sp.Derivative)), default=0)
    if order == 0:
        raise UserError('La ecuación no tiene ninguna derivada.')
    slots = [sp.Dummy(f'y{k}', real=True) for k in range(order + 1)]
    plain = whole
    for k in range(order, 0, -1):
        plain = plain.subs(sp.Derivative(function, (x, k)), slots[k])
    plain = sp.expand(plain.subs(function, slots[0]))
    if plain.has(sp.Derivative) or plain.has(function.func):
        raise UserError(f'La función {y} solo puede aparecer como {y}({x}) y sus derivadas.')
    letters = {letter: sp.Symbol(letter.name, positive=True) for letter in plain.free_symbols - {x, y, *slots}}
    plain = plain.subs(letters)
    found = _first(plain, slots, ode, y, letters) if order == 1 else _higher(plain, slots, x, y)
    if found is not None and letters:
        back = {positive: letter for letter, positive in letters.items()}
        found.explicit = [value.subs(back) for value in found.explicit]
        found.singular = [value.subs(back) for value in found.singular]
        found.implicit = found.implicit and tuple(side.subs(back) for side in found.implicit)
        if found.roots_of_letters:
            found.warnings.append(
                f'Se supone que {listed([str(letter) for letter in sorted(letters, key=str)])} '
                f'{"son positivas" if len(letters) > 1 else "es positiva"}.'
            )
    found = found or _by_sympy(ode, y, order)
    if found is None:
        raise UserError('No conozco un método que resuelva esta ecuación diferencial con fórmulas.')
    return found


def _first(plain, slots, ode, y, letters):
    x, (y0, y1) = ode.variable, slots
    if not plain.is_polynomial(y1):
        return None
    if sp.degree(plain, y1) > 1:
        return None
    n, m = plain.coeff(y1, 1).subs(y0, y), plain.coeff(y1, 0).subs(y0, y)
    if ode.differentials:
        m, n = (side.subs(letters) for side in ode.differentials)
    if n == 0:
        return None
    f = simplest(-m / n) if (m / n).is_rational_function(x, y) else -m / n
    return first_order(FirstOrder(x, y, f, m, n, bool(ode.differentials)))


def _higher(plain, slots, x, y):
    order = len(slots) - 1
    if plain.is_polynomial(*slots) and sp.Poly(plain, *slots).total_degree() <= 1:
        coefficients = tuple(plain.coeff(slot, 1) for slot in slots)
        g = -plain.subs({slot: 0 for slot in slots})
        if all(c == 0 for c in coefficients[:-1]):
            return _repeated_integration(simplest(g / coefficients[-1]), order, x, y)
        problem = LinearEquation(x, y, coefficients, g)
        found = constant_coefficients(problem) or cauchy_euler(problem)
        if found is not None:
            return found
    if order == 2 and not plain.has(slots[0]) and plain.is_polynomial(slots[2]) and sp.degree(plain, slots[2]) == 1:
        return _lowered(plain, slots, x, y)
    return None


def _repeated_integration(g, order, x, y):
    """y″ = g(x): integrate once for each prime."""
    found = Solutions(technique='Integración directa', constants=constants(order))
    value = g
    for k in range(order):
        value = (
            sp.expand(primitive(value, x)) + found.constants[k]
            if k == 0
            else primitive(value - _constant_part(value, found.constants), x)
            + primitive(_constant_part(value, found.constants), x)
            + found.constants[k]
        )
        primes = "'" * (order - k - 1)
        found.add(
            f'Integrar{"" if k == 0 else " otra vez"}',
            f'{L(y)}{primes} = {L(value)}',
            f'El lado derecho solo tiene {x}.' if k == 0 else None,
        )
    found.explicit = [value]
    return found


def _constant_part(value, letters):
    return Add(*(term for term in Add.make_args(sp.expand(value)) if term.has(*letters)))


def _lowered(plain, slots, x, y):
    """y″ = f(x, y′) is of first order in p = y′."""
    p = sym('p' if 'p' not in (x.name, y.name) else 'q')
    slope = simplest(sp.solve(plain, slots[2])[0].subs(slots[1], p))
    inner = first_order(FirstOrder(x, p, slope, -slope, S.One))
    if inner is None or not inner.explicit:
        return None
    c1, c2 = constants(2)
    found = Solutions(technique='Reducción de orden', constants=(c1, c2))
    found.add(
        f'Cambio {p} = {y}′', f"{L(p)}' = {L(slope)}", f'Falta {y}: con {p} = {y}′ la ecuación es de primer orden.'
    )
    found.steps += inner.steps
    speed = inner.explicit[0].subs(C, c1)
    value = primitive(speed, x)
    if value.has(sp.Integral):
        return None
    found.explicit = [value + c2]
    return found.add(f'Deshacer {p} = {y}′', said(found, y), f'Se integra {p} respecto de {x}.')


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


def _condition(side, ode):
    """(order of the derivative, point) of y(0) or y′(0)."""
    if isinstance(side, Subs):
        return side.expr.derivative_count, side.point[0]
    return 0, side.args[0]


def _apply_conditions(solutions, ode, y):
    x = ode.variable
    wanted = sorted(
        ((*_condition(side, ode), value) for side, value in ode.conditions.items()),
        key=lambda item: (item[0], str(item[1])),
    )
    if solutions.implicit:
        _fix_implicit(solutions, wanted, x, y)
        return
    solutions.explicit = [_from_the_start(value, wanted[0][1], x) for value in solutions.explicit]
    constant_ones = [
        constant
        for constant in solutions.singular
        if all((constant if order == 0 else S.Zero) == target for order, _, target in wanted)
    ]
    for value in [*solutions.explicit, *([] if constant_ones else _other_branches(solutions.explicit, wanted[0][2]))]:
        choices = _constants_for(value, solutions.constants, wanted, x)
        found = next((one for one in choices if _starts_well(value.subs(one), ode, wanted[0][1])), None)
        if found is None:
            continue
        if value not in solutions.explicit:
            why = 'La función arco da un solo ángulo, y la condición pide otro con la misma razón.'
            solutions.add('Elegir la rama', equation(y, value), why)
        lines = []
        for order, point, target in wanted:
            here = _at_start(derivatives(value, x, order)[-1], x, point)
            lines.append(rf'{L(y)}{chr(39) * order}\left({L(point)}\right) = {L(sp.expand(here))} = {L(target)}')
        answers = r',\quad '.join(equation(letter, found[letter]) for letter in solutions.constants if letter in found)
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
        solutions.explicit, solutions.singular = [final], [one for one in constant_ones if one != final]
        if solutions.singular:
            solutions.warnings.append('La solución no es única: por ese punto pasan varias.')
        return
    if constant_ones:
        solutions.explicit, solutions.singular = constant_ones[:1], []
        solutions.add('Solución', said(solutions, y), 'Esta solución constante cumple la condición.')
        return
    is_linear = all(sp.diff(value, letter, 2) == 0 for value in solutions.explicit for letter in solutions.constants)
    raise UserError('Ninguna solución cumple las condiciones.' if is_linear else NOT_FOUND)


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
    return sp.solve(equations, letters, dict=True)


def _fix_implicit(solutions, wanted, x, y):
    if len(wanted) != 1 or wanted[0][0] != 0:
        raise UserError(f'Para una ecuación de primer orden basta una condición: {y}({x}₀) = {y}₀.')
    _, point, target = wanted[0]
    solutions.implicit = tuple(_from_the_start(side, point, x) for side in solutions.implicit)
    left, right = (_at_start(side.subs(y, target), x, point) for side in solutions.implicit)
    roots = solve_equation(left, right, Unknown(C), depth=1).roots if (left - right).has(C) else []
    if not roots:
        if target in solutions.singular:
            solutions.explicit, solutions.implicit, solutions.singular = [target], None, []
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


def _check(solutions, ode, y):
    """Puts the solutions into the equation at a few points; one that fails is refused."""
    x, function = ode.variable, ode.functions[0]
    left, right = ode.equations[0].args
    good = True
    for value in [*solutions.explicit, *solutions.singular]:
        if value.has(sp.Integral):
            continue
        sides = _put_in(value, ode)
        if same_value(*sides, 1e-6) is not False or _holds_on_one_side(*sides, x):
            continue
        if same_value(sides[0] ** 2, sides[1] ** 2, 1e-6):
            solutions.warnings += [BRANCH] if BRANCH not in solutions.warnings else []
        else:
            good = False
    slope = _slope_along(solutions.implicit, x, y) if solutions.implicit else None
    if slope is not None:
        s = sp.Dummy('s', real=True)
        sides = [
            side.xreplace({sp.Derivative(function, x): s}).xreplace({function: y}).subs(s, slope)
            for side in (left, right)
        ]
        good &= same_value(*sides, 1e-6) is not False
    if not good:
        raise UserError('La solución que encontré no supera la comprobación en la ecuación.')


def _put_in(value, ode):
    """The two sides of the equation for that function."""
    x, function, sides = ode.variable, ode.functions[0], ode.equations[0].args
    order = max(part.derivative_count for part in sp.Tuple(*sides).atoms(sp.Derivative))
    parts = derivatives(value, x, order)
    slots = {sp.Derivative(function, (x, k)): parts[k] for k in range(order, 0, -1)} | {function: value}
    return [side.xreplace(slots) for side in sides]


def _slope_along(implicit, x, y):
    """y′ along the curves left = right, whatever C is; None when C is already fixed or does not stand alone."""
    relation = sp.expand(implicit[0] - implicit[1])
    factor = relation.coeff(C, 1)
    rest = relation - factor * C
    if factor == 0 or rest.has(C, sp.Integral):
        return None
    level = rest / factor
    return -sp.diff(level, x) / sp.diff(level, y) if level.has(y) else None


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
    return ' o '.join([*parts, *(f'{y} = {to_text(value)}' for value in solutions.singular)])
