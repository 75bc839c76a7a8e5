"""Ways of deriving beyond the table: by logarithms, again and again, and by Leibniz's two rules."""

import mpmath
import sympy as sp
from sympy import S

from tv_board import equal, rows
from tv_calc_lab_base import curve, expr_of, only_var
from tv_core import UserError, result, same_value, simplest, step, sym, value_at
from tv_core import to_latex as L
from tv_function import Function, checked_derivative, number_of, value_in
from tv_lines import around, factor_latex
from tv_patience import within
from tv_print import sum_of
from tv_spans import is_about, said, shown
from tv_values import exact_at, has_value

HIGHEST_ORDER = 20
UNCONFIRMED = 'La comprobación numérica no confirmó el resultado.'


def op_logdiff(request):
    """y′ of a product, a quotient or a power with x in its exponent, by way of ln y."""
    function = Function(request)
    f, x = function.f, function.x
    if not f.has(x):
        raise UserError('La función es constante: su derivada es 0, sin tomar logaritmos.')
    parts = [factor.as_base_exp() for factor in sp.Mul.make_args(f) if abs(factor) != 1]
    logs, rates = [], []
    for base, exponent in parts:
        if exponent.has(x) and base.is_nonpositive:
            raise UserError('Una base negativa con x en el exponente no da una función real: casi todas sus potencias no existen.')
        inside = base if exponent.has(x) or base.is_positive else sp.Abs(base)
        logs.append(L(exponent * sp.log(inside)))
        rates.append(checked_derivative(exponent * sp.log(base), x)[0])
    rate = sp.Add(*rates)
    found = sp.Mul(f, rate, evaluate=False) if rate.is_Add else simplest(f * rate)
    if same_value(found, sp.diff(f, x)) is False:
        raise UserError(UNCONFIRMED)
    name = r'\ln y' if all(exponent.has(x) or base.is_positive for base, exponent in parts) and not f.could_extract_minus_sign() else r'\ln|y|'
    answer = equal("y'", L(found))
    steps = [
        step('Tomar logaritmos', equal(name, sum_of(logs)), 'El logaritmo convierte los productos en sumas y baja los exponentes.'),
        step(
            'Derivar los dos lados',
            equal(r"\frac{y'}{y}", sum_of([L(one) for one in rates if one != 0] or ['0'])),
            'y depende de x: por la regla de la cadena, la derivada de ln y es y′/y.',
        ),
        step('Despejar y′', answer, 'Se multiplica por y, y en su lugar se escribe la función. Vale donde y ≠ 0.'),
    ]
    plot = {'curves': [function.curve('y'), function.curve("y'", 'd1', 1)], 'xrange': [-3, 3], 'ylimits': [-12, 12]}
    return result(found, latex=answer, numeric=False, steps=steps, plot=plot)


def op_higher(request):
    """The derivatives of `expr` up to `order`, and with `point` the value of the last one there."""
    function, order = Function(request), _order(request)
    found = _derivatives(function, order)
    steps = []
    for k in range(1, order + 1):
        steps += [*function.derived(k)[1], step(f'Derivada {k}.ª', equal(f'{_primed("f", k)}(x)', L(found[k])))]
    lines, a = [f'{_primed("f", order)}(x) = {L(found[-1])}'], S.Zero
    if request.get('point'):
        a = number_of(request, 'point', 'el punto')
        function.needed_value(a)
        if not function.is_smooth_at(a):
            raise UserError(f'En x = {said(a)} no valen las reglas de derivación: usa la derivada por definición.')
        lines.append(rf'{_primed("f", order)}\left({shown(a)}\right) {is_about(value_in(found[-1], {function.x: a}))}')
        steps.append(step(f'Sustituir x = {said(a)}', lines[-1]))
    plot = {'curves': [function.curve(), function.curve(f'derivada {order}.ª', 'g', order)], 'xrange': around(a), 'ylimits': [-50, 50]}
    return result(found[-1], latex=rows(*lines), numeric=False, steps=steps, plot=plot)


def op_leibniz(request):
    """`kind` "product": the derivative of `order` of `u`·`v`. Else that of the integral of `expr` dt from `lower` to `upper`."""
    return _of_product(request) if request.get('kind') == 'product' else _of_integral(request)


def _of_product(request):
    n, x = _order(request), sym('x')
    u, v = (_derivatives(Function(request, key, description=f'el factor {key}'), n) for key in 'uv')
    terms = [(sp.binomial(n, k), u[k], v[n - k]) for k in range(n + 1) if u[k] != 0 and v[n - k] != 0]
    found = simplest(sp.Add(*(sp.Mul(*term) for term in terms)))
    products = [r'\cdot '.join(map(factor_latex, term[term[0] == 1 :])) for term in terms]
    asked = _primed('(uv)', n)

    def table(name, derivatives):
        until = derivatives.index(0) + 1 if 0 in derivatives else n + 1
        return step(f'Derivadas de {name}', rows(*(f'{_primed(name, k)} = {L(derivatives[k])}' for k in range(until))))

    steps = [
        step(
            'Fórmula de Leibniz',
            equal(asked, rf'\sum_{{k=0}}^{{{n}}}\binom{{{n}}}{{k}}u^{{(k)}}v^{{({n}-k)}}'),
            'Es como el binomio de Newton, con derivadas en lugar de potencias.',
        ),
        table('u', u),
        table('v', v),
        step('Sustituir', equal(asked, ' + '.join(products) or '0'), 'Los términos con una derivada nula no se escriben.'),
        step('Simplificar', equal('', L(found))),
    ]
    plot = {'curves': [curve(u[0] * v[0], x, 'u·v'), curve(found, x, f'derivada {n}.ª', 'g')], 'xrange': [-3, 3], 'ylimits': [-50, 50]}
    return result(found, latex=equal(asked, L(found)), numeric=False, steps=steps, plot=plot)


def _of_integral(request):
    x, t = sym('x'), sym('t')
    f = expr_of(request, 'expr', 'el integrando')
    if f.free_symbols - {x, t}:
        raise UserError('El integrando solo puede depender de t y de x.')
    a, b = expr_of(request, 'lower', 'el límite inferior'), expr_of(request, 'upper', 'el límite superior')
    only_var(a * b + a, x, 'Cada límite')
    why = 'Cada límite aporta el integrando en él por su velocidad. El integrando debe ser continuo entre los dos.'
    rule = r"f(b)\,b' - f(a)\,a'" + (r' + \int_a^b \frac{\partial f}{\partial x}\,dt' if f.has(x) else '')
    steps = [step('Regla de Leibniz', rows(f'G(x) = {L(sp.Integral(f, (t, a, b)))}', f"G' = {rule}"), why)]
    found = S.Zero
    for title, name, end, sign in (('Límite superior', 'b', b, 1), ('Límite inferior', 'a', a, -1)):
        speed = checked_derivative(end, x)[0]
        if speed == 0:
            steps.append(step(title, f"{name}' = 0", 'Es constante: no aporta nada.'))
            continue
        height = exact_at(f, {t: end})
        found += sign * height * speed
        steps.append(step(title, equal(rf"f({name})\,{name}'", rf'{factor_latex(height)}\cdot {factor_latex(speed)}')))
    if f.has(x):
        inner = sp.Integral(checked_derivative(f, x)[0], (t, a, b))
        closed = within(2, lambda: simplest(inner.doit(conds='none')), inner)
        if closed.has(sp.Integral, sp.I) or not has_value(closed) or not _is_slope(found + closed, f, x, t, a, b):
            closed = inner
        found += closed
        steps.append(step('Derivar bajo la integral', equal(L(inner), *[L(closed)] * (closed != inner))))
    is_open = found.has(sp.Integral)
    found = found if is_open else simplest(found)
    if not has_value(found) or not (is_open or _is_slope(found, f, x, t, a, b)):
        raise UserError(f'{UNCONFIRMED} ¿Es continuo el integrando entre los dos límites?')
    steps.append(step('Derivada', equal("G'(x)", L(found))))
    plot = None if is_open else {'curves': [curve(found, x, "G'")], 'xrange': [-2, 2], 'ylimits': [-20, 20]}
    return result(found, latex=steps[-1]['latex'], numeric=False, steps=steps, plot=plot)


def _is_slope(found, f, x, t, a, b):
    """Whether the integral, computed with numbers, grows at that rate. It need not exist at every point tried."""

    def integral(at):
        value, error = mpmath.fp.quad(lambda s: value_at(f, {x: at, t: s}) or 0, [value_at(end, {x: at}) for end in (a, b)], error=True)
        return value if isinstance(value, float) and error <= 1e-9 * abs(value) else None

    for at in (0.7312, 1.4189, 2.2361, -0.618, 0.2718, 5.099, 21.3):
        try:
            rate, wanted = (integral(at + 1e-4) - integral(at - 1e-4)) / 2e-4, value_at(found, {x: at})
            return abs(rate - wanted) <= 1e-4 * (abs(wanted) + abs(integral(at)))
        except (TypeError, ArithmeticError):
            continue
    return False


def _order(request):
    order = number_of(request, 'order', 'el orden n')
    if not order.is_Integer or not 1 <= order <= HIGHEST_ORDER:
        raise UserError(f'El orden n debe ser un entero entre 1 y {HIGHEST_ORDER}.')
    return int(order)


def _derivatives(function, order):
    found = within(10, lambda: [function.derived(k)[0] for k in range(order + 1)])
    if found is None:
        raise UserError('Las derivadas se alargan demasiado: prueba con un orden menor.')
    return found


def _primed(name, order):
    return name + "'" * order if order <= 3 else f'{name}^{{({order})}}'
