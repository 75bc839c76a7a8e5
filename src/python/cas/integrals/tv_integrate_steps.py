"""The operation `integrate`: reads the question, and says for which values of its letters a primitive holds."""

import sympy as sp

from tv_core import UserError, parse, result, spoken, steps_ending_in, sym, to_latex as L, typed_latex, value_at, variable_of
from tv_definite import definite
from tv_definite_letters import definite_by_cases
from tv_domain import divisors
from tv_integral_table import slope_of
from tv_primitives import antiderivative, differentiates_back, school_antiderivative
from tv_quadratic_letters import by_discriminant, where_it_is
from tv_values import exact_at


def op_integrate(request):
    """∫ `expr` d`var`, between `lower` and `upper` when both are given."""
    names = {name: sym(name) for name in [str(request.get('var') or '').strip()] if name.isalpha()}
    f = parse(request.get('expr', ''), names)
    if not isinstance(f, (sp.Expr, sp.MatrixBase)):
        raise UserError('Solo se pueden integrar funciones, no ecuaciones ni condiciones.')
    x = variable_of(request, f)
    bounds = [request.get('lower'), request.get('upper')]
    has_bounds = [bound not in (None, '') for bound in bounds]
    if any(has_bounds) and not all(has_bounds):
        raise UserError('Para una integral definida hacen falta los dos límites.')
    if isinstance(f, sp.MatrixBase):
        value = f.applyfunc(lambda item: sp.integrate(item, x))
        return result(value, latex=L(value) + ' + C')
    typed = typed_latex(request['expr'], names)
    typed = rf'\left({typed}\right)' if f.is_Add or typed.startswith('-') else typed
    if all(has_bounds):
        a, b = (parse(bound) for bound in bounds)
        work = definite_by_cases if f.free_symbols - {x} or a.free_symbols or b.free_symbols else definite
        return work(f, x, a, b, rf'\int_{{{L(a)}}}^{{{L(b)}}} {typed}\, d{L(x)}')
    return _indefinite(f, x, rf'\int {typed}\, d{L(x)}')


def _indefinite(f, x, question):
    letters = sorted(f.free_symbols - {x}, key=str)
    positive = {letter: sp.Symbol(letter.name, positive=True) for letter in letters}
    found, conditions = school_antiderivative(f, x), []
    if found is None and letters:  # √(a² − x²) is taught for a > 0
        found = school_antiderivative(f.subs(positive), x)
        if found is None and (by_sign := by_discriminant(f, x)):
            F, steps, told = by_sign
            return result(F, latex=L(F) + ' + C', steps=steps, inputLatex=question, warnings=[told])
        found = found or antiderivative(f.subs(positive), x)
        F = found[0].subs({symbol: letter for letter, symbol in positive.items()})
        free = [letter for letter in letters if _holds_for_any(letter, F, f, x, positive)]
        found, conditions = (F, found[1]), [letter > 0 for letter in letters if letter not in free]
    F, steps = found or antiderivative(f, x)
    latex = L(F) + ' + C' if F != 0 else 'C'
    return result(
        F,
        latex=latex,
        steps=steps_ending_in(steps, latex),
        inputLatex=question,
        warnings=[*_provisos(F, f, x, conditions), *_leaps(F, f, x)],
    )


def _holds_for_any(letter, F, f, x, positive):
    others = {other: symbol for other, symbol in positive.items() if other != letter}
    return differentiates_back(F.subs(others), f.subs(others), x)


def _provisos(F, f, x, conditions):
    """The conditions, with those under which F has a value where f has one, and the primitive where one of them fails."""
    exceptions, positive = [], {relation.lhs for relation in conditions}
    conditions = [*conditions, *_where_real(F, f, x, positive)]
    for factor in sorted(divisors(F, x) - divisors(f, x) - positive, key=str):
        letter, *others = sorted(factor.free_symbols, key=str)
        roots = [] if others else [root for root in sp.solve(factor, letter) if root.is_real]
        conditions = [*conditions, *_not_yet_excluded(letter, roots, conditions), *([sp.Ne(factor, 0)] if others else [])]
        for root in roots:
            there = exact_at(f, {letter: root})
            found = None if there.has(sp.zoo, sp.nan) or there == 0 else school_antiderivative(there, x)
            if found and not divisors(found[0], x):
                exceptions.append(f' Si {spoken(letter)} = {spoken(root)}, es {spoken(found[0])} + C.')
    return [f'La primitiva vale si {" y ".join(map(spoken, conditions))}.{"".join(exceptions)}'] if conditions else []


def _where_real(F, f, x, positive):
    """Where the square roots of letters alone are real that F has and f has not."""
    known = {letter: sp.Symbol(letter.name, positive=True) for letter in positive}
    roots = {part.base for part in F.atoms(sp.Pow) - f.atoms(sp.Pow) if part.exp.is_Rational and part.exp.q % 2 == 0}
    open_ones = [base for base in roots if not base.has(x) and base.subs(known).is_nonnegative is None]
    products = {sp.expand(sp.Mul(*sp.fraction(sp.together(base)))) for base in open_ones}  # positive together with the quotient
    return sorted({where_it_is(product, sp.Gt) for product in products}, key=str)


def _not_yet_excluded(letter, roots, conditions):
    return [sp.Ne(letter, root) for root in roots if all(one.subs(letter, root) != False for one in conditions)]  # noqa: E712


def _leaps(F, f, x):
    """tan(x/2) has no value at π. Where f goes on there and F leaps, F(b) − F(a) is not the integral from a to b."""
    for part in F.atoms(sp.tan) - f.atoms(sp.tan):
        slope = slope_of(part.args[0], x)
        if slope is None or f.free_symbols != {x}:
            continue
        pole = float((sp.pi / 2 - part.args[0].subs(x, 0)) / slope)
        height, before, after = value_at(f, {x: pole}), *(value_at(F, {x: pole + side}) for side in (-1e-7, 1e-7))
        if None not in (height, before, after) and abs(after - before) > 1e-4 * max(abs(height), abs(before)):
            return [f'La fórmula salta donde {spoken(part)} no existe, y la función no: vale en cada tramo por separado.']
    return []
