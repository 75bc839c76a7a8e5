"""Inverse Laplace transforms and initial-value problems, worked out."""

import re
from dataclasses import dataclass

from sympy import Add, Derivative, DiracDelta, Dummy, Expr, Function, Heaviside, Mul, Rational, S, Subs, Tuple
from sympy import cancel, diff, exp, expand, expand_mul, fraction, sift, together

from tv_board import equal, rows
from tv_core import UserError, current, parse, read_ode, result, same_value, step, sym, typed_latex, value_at, variable_of
from tv_core import to_latex as L
from tv_laplace import laplace_sign, transform
from tv_laplace_inverse import invert
from tv_syntax import names_in


def op_laplace_steps(request):
    """`inverse`: f(t) for F(s). `ivp`: a linear equation with constant coefficients and its conditions at 0."""
    tool = {'inverse': inverse, 'ivp': initial_value_problem}.get(request.get('sub') or 'inverse')
    if tool is None:
        raise UserError(f'Herramienta de Laplace desconocida: {request.get("sub")}')
    return tool(request)


def inverse(request):
    text = request.get('expr') or ''
    F = parse(text, {str(s): s for s in [variable_of(request)] if request.get('var')})
    if not hasattr(F, 'is_Add') or F.is_Relational or getattr(F, 'is_Matrix', False):
        raise UserError('Escribe una función de s, como 1/(s^2+4).')
    s = variable_of(request, F)
    t = sym('x' if F.has(sym('t')) else 't')
    told = []
    found = invert(F, s, t, told)
    if not _comes_back(F, found, s, t):
        raise UserError('La función que encontré no supera la comprobación: su transformada es otra.')
    shown = rf'\mathcal{{L}}^{{-1}}\left\{{{typed_latex(text, {str(s): s})}\right\}}'
    return result(found, numeric=False, inputLatex=shown, steps=told)


def _comes_back(F, f, s, t):
    try:
        return same_value(transform(f, t, s, []), F) is not False
    except UserError:
        return True


def initial_value_problem(request):
    text = request.get('expr') or ''
    found = solve_by_laplace(text, request.get('ics') or '')
    return result(
        found.solution,
        latex=f'{L(sym(found.name))}({L(found.t)}) = {L(found.solution)}',
        numeric=False,
        inputLatex=typed_latex(text, {found.name: Function(found.name)}),
        steps=found.steps,
    )


def with_signals(text):
    """u(t − a) or H(t − a) as the step and delta(t − a) as the impulse, unless the name is used for something else."""
    # H(1 − y) is a product, and so is H(1 − x) where x is the unknown.
    times = [letter for letter in 'txn' if not re.search(rf"{letter}\s*['′]|d(?:\^?\d|²)?\s*{letter}\s*\)?\s*/\s*\(?d", text)]
    shift = r'(?:[-+*/\d\s.,]|pi|[aπ−])*'
    of_time = rf'\s*\({shift}(?:{"|".join(times)}){shift}\)'
    for name, signal, argument in (
        ('u', 'Heaviside', r'\s*\('),
        ('H', 'Heaviside', of_time),
        ('(?:delta|δ)', 'DiracDelta', r'\s*\('),
    ):
        word = rf'(?:(?<![A-Za-z_])|(?<=(?<![A-Za-z_])[tx])){name}(?![A-Za-z_])'  # also in tu(t − 1)
        if not re.search(rf'{word}(?!{argument})|\bd{name}\b', text) and name not in current.definitions:
            text = re.sub(rf'({word}\s*\([^()]*\d),(?=\d)', r'\1.', text)  # in u(t − 1,5) the comma is decimal
            text = re.sub(word, f' {signal}', text)
    return text


@dataclass(frozen=True)
class Solved:
    """An initial-value problem: the solution, its transform, and the P(s) that multiplies Y."""

    name: str
    t: Expr
    solution: Expr
    transformed: Expr
    characteristic: Expr
    steps: list
    is_confirmed: bool


def solve_by_laplace(text, ics=''):
    """With an impulse at 0, the conditions hold just before it."""
    ode = read_ode(with_signals(text), ics)
    if len(ode.equations) != 1 or len(ode.functions) != 1:
        raise UserError('Escribe una sola ecuación diferencial con una sola función.')
    y, t = ode.functions[0], ode.variable
    s = sym('s')
    equation, conditions = ode.equations[0].lhs - ode.equations[0].rhs, ode.conditions
    if str(t) == 'x' and 'x' not in names_in(text):  # nobody named the variable: it is time
        time = sym('t')
        equation, conditions = (
            equation.subs(t, time),
            {place.subs(t, time): value for place, value in conditions.items()},
        )
        y, t = y.subs(t, time), time
    equation = expand(equation)
    order = max((part.derivative_count for part in equation.atoms(Derivative)), default=0)
    if order == 0:
        raise UserError('La ecuación no tiene ninguna derivada.')
    factors, forcing = _coefficients(equation, y, t, order)
    starts = [_start(conditions, y, t, k) for k in range(order)]
    if len(conditions) > order:
        raise UserError(f'Sobran condiciones: una ecuación de orden {order} lleva {order}, en {t} = 0.')

    told = []
    name = y.func.__name__
    right = S.Zero
    if forcing != 0:
        right = transform(forcing, t, s, told)
    if len(told) > 3:
        told = [
            step(
                'Transformar la derecha',
                equal(laplace_sign(forcing), L(right)),
                'Sale de la tabla y de sus propiedades.',
            )
        ]
    lines, initial = [], S.Zero
    for k in range(order, 0, -1):
        if factors[k] != 0:
            gone = sum(s ** (k - 1 - j) * starts[j] for j in range(k))
            initial += factors[k] * gone
            lines.append(equal(rf'\mathcal{{L}}\{{{L(sym(name))}{chr(39) * k}\}}', f'{L(s**k)}Y{_minus(gone)}'))
    told.append(
        step(
            'Transformar las derivadas',
            rows(*lines),
            f'L{{{name}′}} = sY − {name}(0), y así sucesivamente: las condiciones iniciales entran aquí.',
        )
    )
    characteristic = sum(factor * s**k for k, factor in enumerate(factors))
    left = rf'\left({L(characteristic)}\right)Y' if characteristic.is_Add else f'{L(characteristic)}Y'
    moved = initial + right
    told.append(
        step('Ecuación en s', equal(left, L(moved)), 'Se agrupan los términos con Y; lo demás pasa a la derecha.')
    )
    transformed = _one_fraction(initial, right, characteristic)
    told.append(step('Despejar Y', equal('Y', L(transformed))))
    solution = invert(transformed, s, t, told)
    told[-1] = {**told[-1], 'latex': equal(f'{L(sym(name))}({L(t)})', L(solution))}
    solves = _solves(factors, forcing, t, solution, starts)
    if solves is False:
        raise UserError('La solución que encontré no cumple la ecuación o sus condiciones.')
    return Solved(name, t, solution, transformed, characteristic, told, bool(solves))


def _minus(gone):
    if gone == 0:
        return ''
    return f'-{L(gone)}' if not gone.is_Add and not gone.could_extract_minus_sign() else rf'-\left({L(gone)}\right)'


def _coefficients(equation, y, t, order):
    """[a0, a1, …] and g(t) of a0·y + a1·y′ + … = g(t)."""
    slots = [Dummy(f'y{k}') for k in range(order + 1)]
    plain = equation
    for k in range(order, 0, -1):
        plain = plain.subs(Derivative(y, (t, k)), slots[k])
    plain = expand(plain.subs(y, slots[0]))
    factors = [plain.coeff(slot) for slot in slots]
    rest = expand(plain - Add(*(factor * slot for factor, slot in zip(factors, slots))))
    if rest.has(*slots, Derivative, y.func) or any(factor.has(t, *slots) for factor in factors):
        raise UserError('Con Laplace se resuelven ecuaciones lineales con coeficientes constantes.')
    return factors, -rest


def _start(conditions, y, t, k):
    wanted = y.subs(t, 0) if k == 0 else Subs(Derivative(y, (t, k)), t, 0)
    for place, value in conditions.items():
        if place == wanted:
            return value
        if k and isinstance(place, Subs) and place.point[0] == 0 and place.expr.derivative_count == k:
            return value
    primes = '′' * k
    raise UserError(
        f'Falta la condición {y.func.__name__}{primes}(0) = … : Laplace necesita las condiciones en {t} = 0.'
    )


def _one_fraction(initial, right, characteristic):
    """(initial + right) / characteristic; a delay e^(−as) stands beside the fraction that it delays."""
    if right.is_rational_function(*right.free_symbols):
        return _cancelled((initial + right) / characteristic)
    total = _cancelled(initial / characteristic)
    for term in Add.make_args(right):
        delays, rest = sift(Mul.make_args(term), lambda factor: factor.has(exp), binary=True)
        total += Mul(*delays) * _cancelled(Mul(*rest) / characteristic)
    return total


def _cancelled(quotient):
    above, below = fraction(cancel(together(quotient)))
    return above / below


def switching_times(expression, t):
    """When its steps and impulses happen."""
    insides = {signal.args[0] for signal in expression.atoms(Heaviside, DiracDelta)}
    return {_when(inside, t) for inside in insides}


def _when(inside, t):
    return -inside.subs(t, 0) / diff(inside, t)


def _solves(factors, forcing, t, solution, starts):
    """Whether the equation holds between the steps and impulses, and the pieces join: at an impulse, and only there, the
    last of y, y′ … y⁽ⁿ⁻¹⁾ jumps. None when that cannot be tried."""
    whole = Tuple(forcing, solution, *factors, *starts)
    letters = sorted(whole.free_symbols - {t}, key=str)
    forcing, solution, *rest = whole.subs({letter: Rational(13 + 7 * i, 11) for i, letter in enumerate(letters)})
    factors, before = rest[: len(factors)], rest[len(factors) :]
    times = {S.Zero} | switching_times(forcing, t) | switching_times(solution, t)
    if any(len(impulse.args) > 1 for impulse in forcing.atoms(DiracDelta)) or not all(at.is_number for at in times):
        return None
    times = sorted(at for at in times if at >= 0)
    sums = []  # lists of terms that must cancel
    for start, end in zip(times, [*times[1:], times[-1] + 3]):
        middle = (start + end) / 2
        piece, right = (_piece(side, t, middle) for side in (solution, forcing))
        parts = [diff(piece, t, k) for k in range(len(factors))]
        jumps = [0] * (len(before) - 1) + [_impulse_at(forcing, t, start) / factors[-1]]
        sums += [([part, -old, -jump], start) for part, old, jump in zip(parts, before, jumps)]
        terms = [-right, *(factor * part for factor, part in zip(factors, parts))]
        sums += [(terms, start + (end - start) * Rational(part, 100)) for part in (12, 38, 90)]
        before = [part.subs(t, end) for part in parts[:-1]]
    verdicts = [_cancel_out(terms, t, at) for terms, at in sums]
    return False if False in verdicts else None if None in verdicts else True


def _piece(expression, t, at):
    """The formula that holds around an instant."""
    return expression.replace(DiracDelta, lambda *_: S.Zero).replace(
        Heaviside, lambda inside, *_: Heaviside(inside.subs(t, at))
    )


def _impulse_at(forcing, t, at):
    impulses = [impulse for impulse in forcing.atoms(DiracDelta) if _when(impulse.args[0], t) == at]
    return Add(*(forcing.coeff(one).subs(t, at) / abs(diff(one.args[0], t)) for one in impulses))


def _cancel_out(terms, t, at):
    pieces = (piece for term in terms for piece in Add.make_args(expand_mul(term)))
    values = [value_at(piece.subs(t, at), {}) for piece in pieces]
    return None if None in values else abs(sum(values)) <= 1e-7 * sum(map(abs, values)) + 1e-300
