"""The types of first order: how each is recognised, and the method that solves it."""

from tv_core import to_latex as L
from tv_ode_changes import centre_of, homogeneous, is_homogeneous, line_parts, of_a_line, shifted
from tv_ode_clairaut import clairaut, lagrange, slope_parts
from tv_ode_exact import crossed_derivatives, exact, factor_rate, with_factor
from tv_ode_form import Type, lacks_shape, named_parts, ruled_out
from tv_ode_integrating_factor import bernoulli, bernoulli_parts, linear, linear_parts
from tv_ode_separable import only_x, parted, separable


def _of_first_degree(id, name, test, method):
    """A type whose test and method look at y′ = f(x, y)."""
    return Type(
        id,
        name,
        lambda form: test(form.first) if form.first else ruled_out('no es de primer grado en la derivada'),
        lambda form: method(form.first),
    )


def _direct(problem):
    return (not problem.f.has(problem.y), f"{L(problem.y)}' = {L(problem.f)}" + _holds(problem.f, problem.y))


def _holds(expression, letter):
    return rf'\text{{ {"contiene" if expression.has(letter) else "no contiene"} }} {L(letter)}'


def _separable(problem):
    x, y = L(problem.x), L(problem.y)
    shape, parts = rf"{y}' = g({x})\,h({y})", parted(problem.f, problem.x, problem.y)
    return (True, rf'{shape}:\ {named_parts(g=parts[0], h=parts[1])}') if parts else lacks_shape(shape)


def _linear(problem):
    x, y = L(problem.x), L(problem.y)
    shape, parts = rf"{y}' + p({x})\,{y} = q({x})", linear_parts(problem)
    return (True, rf'{shape}:\ {named_parts(p=parts[0], q=parts[1])}') if parts else lacks_shape(shape)


def _homogeneous(problem):
    x, y, fits = L(problem.x), L(problem.y), is_homogeneous(problem)
    sign = '=' if fits else r'\ne'
    return fits, rf'f(\lambda {x}, \lambda {y}) {sign} f({x}, {y}),\ {named_parts(f=problem.f)}'


def _shifted(problem):
    centre = centre_of(problem)
    if centre is None:
        return lacks_shape(rf"{L(problem.y)}' = \frac{{a{L(problem.x)}+b{L(problem.y)}+c}}{{d{L(problem.x)}+e{L(problem.y)}+f}}")
    return True, rf'\text{{las dos rectas se cortan en }} ({L(centre[0])},\ {L(centre[1])})'


def _bernoulli(problem):
    x, y = L(problem.x), L(problem.y)
    shape, parts = rf"{y}' + p({x})\,{y} = q({x})\,{y}^n,\ n \ne 0, 1", bernoulli_parts(problem)
    return (True, rf'{shape}:\ {named_parts(p=parts[0], q=parts[1], n=parts[2])}') if parts else lacks_shape(shape)


def _exact(problem):
    (m, n), x, y = problem.cleared, problem.x, problem.y
    a, b, fits = crossed_derivatives(m, n, x, y)
    between = '=' if fits else rf'\ne {L(b)} ='
    return fits, rf'{named_parts(M=m, N=n)}:\ M_{{{L(y)}}} = {L(a)} {between} N_{{{L(x)}}}'


def _factor(problem):
    if _exact(problem)[0]:
        return ruled_out('ya es exacta')
    rate = factor_rate(problem)
    if rate is None:
        return ruled_out('ningún factor de una sola variable la hace exacta')
    return True, rf"\mu'/\mu = {L(rate[1])} \text{{ solo depende de }} {L(rate[0])}"


def _line(problem):
    x, y = L(problem.x), L(problem.y)
    shape, parts = rf"{y}' = F(a{{{x}}} + b{{{y}}}),\ a, b \ne 0", line_parts(problem)
    return (True, rf'{shape}:\ {named_parts(a=parts[0], b=parts[1])}') if parts else lacks_shape(shape)


def _by_slope(form, wants_clairaut):
    x, y, p = L(form.x), L(form.y), form.slope_letter
    if form.first:
        return ruled_out('es de primer grado en la derivada')
    parts = slope_parts(form)
    factor = f"{y}'" if wants_clairaut else rf"\varphi({y}')"
    shape = rf"{y} = {x}\,{factor} + \psi({y}')" + ('' if wants_clairaut else rf",\ \varphi({y}') \ne {y}'")
    if parts is None or (parts[0] == p) != wants_clairaut:
        return lacks_shape(shape)
    return True, rf'{shape}:\ \varphi({L(p)}) = {L(parts[0])},\ \psi({L(p)}) = {L(parts[1])}'


FIRST_ORDER = (
    _of_first_degree('direct', 'Integración directa', _direct, only_x),
    _of_first_degree('separable', 'Separable', _separable, separable),
    _of_first_degree('linear', 'Lineal', _linear, linear),
    _of_first_degree('homogeneous', 'Homogénea', _homogeneous, homogeneous),
    _of_first_degree('shifted', 'Reducible a homogénea', _shifted, shifted),
    _of_first_degree('bernoulli', 'Bernoulli', _bernoulli, bernoulli),
    _of_first_degree('exact', 'Exacta', _exact, exact),
    _of_first_degree('line', 'Cambio u = ax + by', _line, of_a_line),
    _of_first_degree('factor', 'Factor integrante', _factor, with_factor),
    Type('clairaut', 'Clairaut', lambda form: _by_slope(form, True), clairaut),
    Type('lagrange', 'Lagrange', lambda form: _by_slope(form, False), lagrange),
)
