"""The operation `dsolve`: reads a differential equation with its conditions, picks the method, finds the constants and checks."""

import sympy as sp

from tv_core import UserError, read_ode, result, same_value, spoken, sym, to_text, typed_latex
from tv_domain import divisors
from tv_laplace_steps import initial_value_problem, with_signals
from tv_ode_check import check, put_in
from tv_ode_conditions import ARCS, apply_conditions
from tv_ode_corners import all_sides, sides_of
from tv_ode_joined import go_on
from tv_ode_linear import constants
from tv_ode_solutions import PATIENCE, C, Solutions, in_few_waves, members, said, singular_text
from tv_ode_form import conditions_of, plain_form
from tv_ode_mirrored import solved_beside_conditions
from tv_ode_types import types_for
from tv_patience import within
from tv_solutions import equation, listed

# Types outside the classroom that SymPy recognises and solves soon; others can keep it busy for ever.
SOON = {
    1: ('1st_rational_riccati', 'linear_coefficients', 'separable_reduced'),
    2: ('2nd_linear_airy', '2nd_linear_bessel'),
}


def op_dsolve(request):
    """`expr`: the equation with its conditions, separated by commas; more conditions may stand in `ics`."""
    text, ics = with_signals(str(request.get('expr') or '')), str(request.get('ics') or '')
    ode = read_ode(text, ics)
    if ode.conditions and ode.equations[0].has(sp.DiracDelta(ode.variable)):
        return initial_value_problem(request)  # the conditions hold before the impulse, not halfway through it
    form = plain_form(ode)
    function, y = ode.functions[0].func, form.y
    typed = typed_latex(text + (f', {ics}' if ics.strip() else ''), {function.__name__: function})
    solutions, _ = solve_ode(ode, form, types_for(form))
    if solutions is None:
        raise UserError('No conozco un método que resuelva esta ecuación diferencial con fórmulas.')
    check(solutions, ode, y)
    if ode.conditions:
        apply_conditions(solutions, ode, form)
    if go_on(solutions, ode, y) or ode.conditions:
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
        solutions.warnings.append('No encontré la primitiva de alguna integral, y se deja indicada.')
    latex = said(solutions, y)
    if solutions.steps[-1]['latex'] != latex:
        solutions.add('Solución', latex)
    return latex


def _provisos(solutions, ode, y):
    """What the formula leaves out: values of a letter by which it divides, and the other branches of an arc function."""
    x, equation_ = ode.variable, ode.equations[0]
    whole = sp.Tuple(*solutions.explicit, *(solutions.implicit or ()))
    needed, unique = divisors(whole, x), solutions.nonzero
    if unique.is_algebraic_expr():
        needed |= divisors(1 / unique, x)
    else:  # from conditions at two places; the sines and powers that the formula divides by are parts of it
        needed = {factor for factor in needed if factor.is_algebraic_expr()} | {*sp.Mul.make_args(unique)}
    positive = {letter: sp.Symbol(letter.name, positive=True) for letter in equation_.free_symbols if solutions.roots_of_letters}
    needed = {factor for factor in needed - divisors(equation_, x) if not _is_never_0(factor.subs(positive))}
    needed = sorted((factor for factor in needed if -factor not in needed or not factor.could_extract_minus_sign()), key=str)
    letters = equation_.free_symbols.union(*(point.free_symbols for _, point, _ in conditions_of(ode)))
    said = [f'{spoken(factor)} ≠ 0' for factor in needed if factor.free_symbols <= letters]
    warnings = [f'Vale si {listed(said)}.'] if said else []
    has_waves = any(wave.has(ode.functions[0]) for wave in equation_.atoms(sp.sin, sp.cos, sp.tan))
    if has_waves and any(arc.has(C) for arc in whole.atoms(*ARCS)):
        warnings.append('Se da la rama principal: los demás ángulos con la misma razón dan otras soluciones.')
    return warnings


def _is_never_0(factor):
    """Whether its letters cannot make it 0. That eᵏ − 1 > 0 is seen by writing eᵏ as 1 + something positive."""

    def grows(part):
        base, exponent = part.as_base_exp()
        return bool((base - 1).is_positive and exponent.is_positive and exponent.free_symbols)

    parts = sp.Mul.make_args(sp.factor(in_few_waves(factor)))
    return all(sp.expand(part.replace(grows, lambda _: 1 + sp.Dummy(positive=True))).is_nonzero for part in parts)


def solve_ode(ode, form, types):
    """The general solution by the first of the types that gives one, with that type; (None, None) when none does."""
    sides = sides_of(form, ode)
    for kind in types:
        found = [kind.test(side)[0] and solved_beside_conditions(kind, side, ode) or None for side in sides]
        if None not in found:
            return _with_its_end(found[0] if sides == [form] else all_sides(found, sides, ode), ode), kind
    return _with_its_end(_by_sympy(ode, form.y, form.order), ode), None


def _with_its_end(found, ode):
    """The family with the solution that it only comes near to as C grows."""
    if found is None:
        return None
    ends = [end for value in found.explicit if (end := _end_of_family(value)) is not None]
    for end in dict.fromkeys(ends):
        known = [*found.singular, *members(found.singular, range(-3, 4))]
        if end not in known and not any(same_value(end, one) for one in known) and same_value(*put_in(end, ode)):
            found.singular.append(end)
            why = 'Ningún valor de C la da: es a lo que se acercan las soluciones cuando C crece sin fin.'
            found.add('La solución que falta', equation(sym(ode.functions[0].func.__name__), end), why)
    return found


def _end_of_family(value):
    """What a quotient with C above and below comes near to as C grows without end; None for other families."""
    above, below = sp.fraction(sp.together(value))
    if not below.has(C) or not above.is_polynomial(C) or not below.is_polynomial(C):
        return None
    above, below = sp.Poly(above, C), sp.Poly(below, C)
    if above.degree() > below.degree():
        return None
    return sp.factor(above.LC() / below.LC()) if above.degree() == below.degree() else sp.S.Zero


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


def _text(solutions, y):
    if solutions.implicit:
        parts = [f'{to_text(solutions.implicit[0])} = {to_text(solutions.implicit[1])}']
    else:
        parts = [f'{y} = {to_text(value)}' for value in solutions.explicit]
    parts += [', '.join(f'{name} = {to_text(value)}' for name, value in curve) for curve in solutions.parametric]
    return ' o '.join([*parts, *(singular_text(y, value, to_text) for value in solutions.singular)])
