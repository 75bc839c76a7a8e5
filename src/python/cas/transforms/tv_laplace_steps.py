"""Inverse Laplace transforms and initial-value problems, worked out."""

from sympy import Add, Derivative, Dummy, Function, S, Subs, cancel, diff, expand, fraction, simplify, together

from tv_board import equal, rows
from tv_core import UserError, parse, read_ode, result, same_value, step, sym, typed_latex, value_at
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
    s, t = sym((request.get('var') or 's').strip() or 's'), sym('t')
    F = parse(text, {str(s): s})
    if not hasattr(F, 'is_Add') or F.is_Relational or getattr(F, 'is_Matrix', False):
        raise UserError('Escribe una función de s, como 1/(s^2+4).')
    if F.has(t):
        t = sym('x')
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
    ode = read_ode(text, request.get('ics') or '')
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
            lines.append(equal(rf'\mathcal{{L}}\{{{name}{chr(39) * k}\}}', f'{L(s**k)}Y{_minus(gone)}'))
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
    shown = f'{name}({L(t)}) = {L(solution)}'
    told[-1] = {**told[-1], 'latex': equal(f'{name}({L(t)})', L(solution))}
    if not _solves(equation, y, t, solution, starts):
        raise UserError('La solución que encontré no cumple la ecuación o sus condiciones.')
    return result(
        solution,
        latex=shown,
        numeric=False,
        inputLatex=typed_latex(text, {name: Function(name)}),
        steps=told,
    )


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
    if not right.is_rational_function(*right.free_symbols):
        return Add(*(term / characteristic for term in Add.make_args(expand(initial + right))))
    above, below = fraction(cancel(together((initial + right) / characteristic)))
    return above / below


def _solves(equation, y, t, solution, starts):
    """Whether the solution satisfies the equation at some points, and its conditions."""
    for k, start in enumerate(starts):
        value = diff(solution, t, k).subs(t, 0) - start
        if value.free_symbols:
            value = simplify(value)
        if value != 0 and abs(complex(value.evalf())) > 1e-9:
            return False
    left = equation.subs(y, solution).doit()
    if left.free_symbols - {t}:
        return True
    values = [value_at(left, {t: point}) for point in (0.37, 1.13, 2.71)]
    scale = max(1, *(abs(value_at(solution, {t: point}) or 0) for point in (0.37, 1.13, 2.71)))
    return all(value is None or abs(value) < 1e-7 * scale for value in values)
