"""Exact coefficients of a power series, by arithmetic on truncated series: much faster than deriving again and again."""

from sympy import (
    Abs,
    Integer,
    Pow,
    S,
    acos,
    acosh,
    acot,
    asin,
    asinh,
    atan,
    atanh,
    cos,
    cosh,
    cot,
    coth,
    csc,
    csch,
    diff,
    erf,
    exp,
    expand,
    fraction,
    log,
    nan,
    oo,
    sec,
    sech,
    sin,
    sinh,
    tan,
    tanh,
    together,
    zoo,
)


class NoSeries(Exception):
    """The function has no such series at the point, or none that is found this way."""


class NoRule(NoSeries):
    """The function is not one of those known here: it may well have a series."""


def taylor(f, x, a, degree):
    """[c0, …, c_degree] with f = Σ c_k (x − a)^k; a gap that can be filled, as in sin(x)/x, is filled."""
    order, coefficients = laurent(f, x, a, degree)
    if order < 0:
        raise NoSeries
    return coefficients


def laurent(f, x, a, degree):
    """(order, coefficients) with f = Σ c_k (x − a)^(order + k) up to `degree`; order is 0 or negative."""
    above, below = fraction(together(f))
    if not below.has(x):
        return 0, _checked(_series(f, x, a, degree))
    room = degree + 8
    top, bottom = _series(above, x, a, room), _series(below, x, a, room)
    lead = _leading_zeros(bottom)
    if lead > 8:
        raise NoSeries
    held = min(lead, _leading_zeros(top))
    order = held - lead
    quotient = _divide(top[held:], bottom[lead:])
    return order, _checked(quotient[: degree - order + 1])


def _leading_zeros(series):
    return next((at for at, coefficient in enumerate(series) if not _is_zero(coefficient)), len(series))


def _is_zero(value):
    if value.is_zero is not None:
        return value.is_zero
    return abs(value.evalf(30)) < 1e-25 if value.is_number else expand(value) == 0


def _checked(series):
    if any(coefficient.has(nan, zoo, oo) or coefficient.is_real is False for coefficient in series):
        raise NoSeries
    return series


def _series(f, x, a, n):
    if not f.has(x):
        return [f] + [S.Zero] * n
    if f == x:
        return ([a, S.One] + [S.Zero] * n)[: n + 1]
    if f.is_Add:
        return [expand(sum(column)) for column in zip(*(_series(term, x, a, n) for term in f.args))]
    if f.is_Mul:
        above, below = fraction(f)
        if below.has(x):
            top, bottom = _series(above, x, a, n), _series(below, x, a, n)
            if _is_zero(bottom[0]):
                order, found = laurent(f, x, a, n)
                if order < 0:
                    raise NoSeries
                return found
            return _divide(top, bottom)
        found = None
        for factor in f.args:
            part = _series(factor, x, a, n)
            found = part if found is None else _multiply(found, part)
        return found
    if isinstance(f, exp) or f.is_Pow:
        base, power = f.as_base_exp()
        if power.has(x):
            inner = power * (log(base) if base != S.Exp1 else 1)
            return _exponential(_series(inner, x, a, n))
        return _power(_series(base, x, a, n), power)
    if isinstance(f, BY_DERIVATIVE):
        slope = _series(diff(f, x), x, a, n)
        return [f.subs(x, a)] + [expand(coefficient / (k + 1)) for k, coefficient in enumerate(slope[:n])]
    if f.is_Function and len(f.args) == 1:
        return _function(f, _series(f.args[0], x, a, n))
    raise NoRule


def _multiply(u, v):
    return [expand(sum(u[j] * v[k - j] for j in range(k + 1))) for k in range(min(len(u), len(v)))]


def _divide(u, v):
    found = []
    for k in range(min(len(u), len(v))):
        found.append(expand((u[k] - sum(v[j] * found[k - j] for j in range(1, k + 1))) / v[0]))
    return found


def _power(u, power):
    if _is_zero(u[0]):
        if not (power.is_Integer and power > 0):
            raise NoSeries
        found = u
        for _ in range(int(power) - 1):
            found = _multiply(found, u)
        return found
    if u[0].is_negative and not power.is_Integer:
        if power.q % 2 == 0:
            raise NoSeries
        sign = -1 if power.p % 2 else 1
        return [sign * coefficient for coefficient in _power([-part for part in u], power)]
    found = [Pow(u[0], power)]
    for k in range(1, len(u)):
        total = sum((power * j - (k - j)) * u[j] * found[k - j] for j in range(1, k + 1))
        found.append(expand(total / (k * u[0])))
    return found


def _exponential(u):
    found = [exp(u[0])]
    for k in range(1, len(u)):
        found.append(expand(sum(j * u[j] * found[k - j] for j in range(1, k + 1)) / k))
    return found


def _waves(u, first, second, sign):
    """The series of a sine and a cosine (sign −1), or of the hyperbolic ones (sign 1)."""
    s, c = [first(u[0])], [second(u[0])]
    for k in range(1, len(u)):
        s.append(expand(sum(j * u[j] * c[k - j] for j in range(1, k + 1)) / k))
        c.append(expand(sign * sum(j * u[j] * s[k - j] for j in range(1, k + 1)) / k))
    return s, c


def _integrated(start, derivative, u):
    """The series of F(u) from that of F′(u)."""
    slope = _multiply(derivative, [(k + 1) * u[k + 1] for k in range(len(u) - 1)])
    return [start] + [expand(coefficient / (k + 1)) for k, coefficient in enumerate(slope)]


def _function(f, u):
    kind = f.func
    if kind is log:
        if _is_zero(u[0]) or u[0].is_negative:
            raise NoSeries
        return _integrated(log(u[0]), _power(u, Integer(-1)), u)
    if kind is Abs:
        if _is_zero(u[0]):
            raise NoSeries
        return u if u[0].is_positive else [-coefficient for coefficient in u]
    if kind in (sin, cos):
        return _waves(u, sin, cos, -1)[kind is cos]
    if kind in (sinh, cosh):
        return _waves(u, sinh, cosh, 1)[kind is cosh]
    if kind in TANGENTS:
        return _tangent(kind, u)
    if kind not in SECANTS:
        raise NoRule
    tangent, sign = SECANTS[kind]
    exponent = _integrated(S.Zero, [sign * part for part in _tangent(tangent, u)], u)
    return [expand(kind(u[0]) * part) for part in _exponential(exponent)]


def _tangent(kind, u):
    """From its own equation, so that every coefficient is a polynomial in its value at the centre."""
    p, q = TANGENTS[kind]
    found, slope = _checked([kind(u[0])]), []
    for k in range(1, len(u)):
        slope.append(expand((p if k == 1 else 0) + q * sum(left * right for left, right in zip(found, found[::-1]))))
        found.append(expand(sum(j * u[j] * slope[k - j] for j in range(1, k + 1)) / k))
    return found


# The (p, q) of t′ = p + q·t².
TANGENTS = {tan: (1, 1), cot: (-1, -1), tanh: (1, -1), coth: (1, -1)}
# The (t, sign) of s′ = sign·s·t.
SECANTS = {sec: (tan, 1), csc: (cot, -1), sech: (tanh, -1), csch: (coth, -1)}
BY_DERIVATIVE = (asin, acos, atan, acot, asinh, acosh, atanh, erf)
