"""Chooses among equal forms of an expression the one that a textbook would print."""

from sympy import (
    Abs,
    Add,
    Expr,
    Function,
    Mul,
    Pow,
    S,
    cos,
    cosh,
    exp,
    expand,
    expand_mul,
    factor as factored,
    log,
    logcombine,
    radsimp,
    sign,
    sin,
    sinh,
    sqrt,
    together,
    trigsimp,
)

from tv_patience import within

# Beyond this size rewriting costs more than a reader gains.
_LARGEST = 400


def simplest(expression):
    """The shortest of a few cheap rewritings: common factors taken out, one denominator, terms with the same function joined."""
    if not isinstance(expression, Expr) or expression.is_Atom or effort(expression) > _LARGEST:
        return expression
    forms = [expression]
    for rewrite in _REWRITINGS:
        try:
            form = rewrite(expression)
        except Exception:
            continue
        if form is not None and form not in forms:
            forms.append(form)
    return min(forms, key=effort)


def effort(expression):
    """How much there is to read: signs, functions and fractions weigh more than letters."""
    if expression.is_Atom:
        return 1 if not expression.is_Rational or expression.is_Integer else 2
    total = sum(effort(part) for part in expression.args)
    if expression.is_Add:
        return (
            total
            + len(expression.args)
            - 1
            + 0.1 * sum(part.as_coeff_Mul()[0].is_negative is True for part in expression.args)
        )
    if expression.is_Mul:
        below = [part for part in expression.args if part.is_Pow and part.exp.is_Rational and part.exp < 0]
        return total + 0.5 * sum(part.is_Add for part in expression.args) + bool(below) - int(expression.args[0] == -1)
    if expression.is_Pow:
        return effort(expression.base) + (0.5 if expression.exp == -1 else effort(expression.exp) * 0.7)
    return total + 1


def fraction(expression):
    """Numerator and denominator as written: e^(-x) stays above, where `sympy.fraction` would move it below."""
    above, below = [], []
    for factor in Mul.make_args(expression):
        if factor.is_Rational:
            above.append(S(factor.p))
            below.append(S(factor.q))
        elif factor.is_Pow and factor.exp.is_Rational and factor.exp < 0 and factor.base is not S.Exp1:
            below.append(Pow(factor.base, -factor.exp))
        else:
            above.append(factor)
    return Mul(*above), Mul(*below)


def unite_squares(expression):
    """Uses sin² u + cos² u = 1 where it shortens a sum."""
    for angle in {
        part.base.args[0] for part in expression.atoms(Pow) if part.exp == 2 and isinstance(part.base, (sin, cos))
    }:
        shorter = expand(expression.subs(cos(angle) ** 2, 1 - sin(angle) ** 2))
        if len(Add.make_args(shorter)) < len(Add.make_args(expand(expression))):
            expression = shorter
    return expression


def join_by_function(expression):
    """Joins the terms that share a function: (2 - x²) cos x + 2x sin x."""
    if not expression.is_Add:
        return None
    groups = {}
    for term in expression.args:
        constant, rest = [], []
        for factor in Mul.make_args(term):
            (rest if factor.has(Function, exp, log) else constant).append(factor)
        groups.setdefault(Mul(*rest), []).append(Mul(*constant))
    if all(len(parts) == 1 or shared == 1 for shared, parts in groups.items()):
        return None
    return Add(
        *(Mul(_without_minus(Add(*parts)), shared) if shared != 1 else Add(*parts) for shared, parts in groups.items())
    )


def root_of(square):
    """√ of a sum of squares, without the root where the sum is a square itself: √(1 + cotan² t) is |1/sen t|."""
    plain = within(1, lambda: trigsimp(square), square) if square.has(Function) else square
    forms = [sqrt(form) for form in (square, factored(square), plain, factored(plain), _half_angle(expand(plain)))]
    return min(forms, key=lambda form: (any(part.exp == S.Half for part in form.atoms(Pow)), effort(form)))


def _half_angle(total):
    """k − k·cos u as 2k·sen²(u/2), and k + k·cos u as 2k·cos²(u/2)."""
    wave = next(iter(total.atoms(cos)), None)
    if wave is None or wave in (k := total.subs(wave, 0)).atoms(cos) or expand(total - k) not in (k * wave, -k * wave):
        return total
    return 2 * k * (cos if expand(total - k) == k * wave else sin)(wave.args[0] / 2) ** 2


def log_of_power(logarithm):
    """ln(x⁶·|x|) as 7·ln|x| and ln x⁴ as 4·ln|x|; any other logarithm as it is."""
    powers = [part.as_base_exp() for part in Mul.make_args(logarithm.args[0])]
    bases = {base.args[0] if isinstance(base, Abs) else base for base, _ in powers}
    times = Add(*(times for _, times in powers))
    is_one = len(bases) == 1 and times.is_Integer and times > 1
    return times * log(Abs(bases.pop())) if is_one else logarithm


def _without_minus(total):
    """(−x − 1) as −(x + 1), kept apart so that a product shows it."""
    total = together(total)
    if total.is_Add and all(term.as_coeff_Mul()[0] < 0 for term in total.args):
        return Mul(-1, -total, evaluate=False)
    return total


def shortest_number(value):
    """A number in its shortest exact form."""
    if value.free_symbols or value.is_Rational or effort(value) > _LARGEST:
        return simplest(value)
    value = value.replace(lambda part: part.is_Mul, _joined_powers)
    forms = [value]
    for rewrite in (expand, together, _gathered, radsimp, _one_logarithm, _without_hyperbolics):
        try:
            forms.append(rewrite(value).replace(lambda part: part.is_Mul, _joined_powers))
        except Exception:
            continue
    return min(forms, key=number_effort)


def number_effort(number):
    """How much there is to read in a number: a root below or the same denominator twice is too much."""
    below = [fraction(term)[1] for term in Add.make_args(number)]
    is_repeated = len(below) > 1 and below[0] != 1 and len(set(below)) == 1
    return effort(number) + 4 * (not fraction(number)[1].is_Rational) + 2 * is_repeated


def _gathered(value):
    return together(expand(value))


def _joined_powers(product):
    """√(2 − √2)·√(2 + √2) as √2, and e²·e^√5 as one power."""
    roots = [part for part in product.args if part.is_Pow and part.exp == S.Half and part.base.is_positive]
    inside = expand(Mul(*(root.base for root in roots)))
    if any(root.base.is_Add for root in roots) and inside.is_Rational:
        product = product / Mul(*roots) * sqrt(inside)
    powers = [part for part in Mul.make_args(product) if part.as_base_exp()[0] is S.Exp1]
    return product / Mul(*powers) * exp(Add(*(part.as_base_exp()[1] for part in powers))) if len(powers) > 1 else product


def _one_logarithm(value):
    """ln 4 − ln 3 as ln(4/3); but ln(3)/2 is not written ln √3, nor 100·ln 3 as the logarithm of 3¹⁰⁰."""
    products = [part.as_coeff_Mul() for part in value.atoms(Mul)]
    if any(isinstance(rest, log) and abs(times * rest) > 12 for times, rest in products):
        return value
    joined = logcombine(value, force=True)
    inside = {power for part in joined.atoms(log) for power in part.atoms(Pow) if not power.exp.is_Integer}
    return joined if inside <= value.atoms(Pow) else value


def _without_hyperbolics(value):
    return expand(value.rewrite((sinh, cosh), exp))


def _over_one_denominator(expression):
    above, below = fraction(together(expression))
    if below == 1 and not above.is_Mul:
        return None
    bases = [part.as_base_exp()[0] for part in Mul.make_args(below)]
    factors = []
    for factor in _joined(above):
        # 6x² − 6 over (x² − 1)⁴ is 6 over (x² − 1)³.
        number, rest = factor.primitive() if factor.is_Add else (S.One, factor)
        if rest in bases:
            factors += [number, rest]
        elif factor.is_Add and -rest in bases:
            factors += [-number, -rest]
        else:
            factors.append(factor)
    return Mul(*factors, 1 / below)


def _joined(above):
    """The factors of a numerator, each multiplied out as far as that makes it shorter; a common minus stands alone."""
    factors = []
    for factor in Mul.make_args(above):
        if factor.is_Add:
            flat = unite_squares(expand(factor)) if factor.has(sin) and factor.has(cos) else expand(factor)
            factor = min(factor, flat, together(flat), key=effort)
            if factor.is_Add and all(term.as_coeff_Mul()[0] < 0 for term in factor.args):
                factors.append(S.NegativeOne)
                factor = -factor
        factors.append(factor)
    return factors


def _multiplied_out(expression):
    """(x + 1)² − x² is 2x + 1."""
    powers = [part.exp for part in expression.atoms(Pow) if part.base.is_Add and part.exp.is_Integer]
    if expression.is_Add and expression.is_polynomial() and all(exponent <= 6 for exponent in powers):
        return expand(expression)
    return unite_squares(expression) if expression.is_Add and expression.has(sin) and expression.has(cos) else None


def _joined_afresh(expression):
    """x(3 cos x − x sin x) + x cos x is 4x cos x − x² sin x."""
    return join_by_function(expand_mul(expression))


def _in_lowest_terms(expression):
    """(3x² − 6x + 3)/(3√x) is (x − 1)²/√x, and x² − 1 over (x² + 2x + 1)² is (x − 1)/(x + 1)³."""
    below = fraction(together(expression))[1]
    return factored(expression) if below.free_symbols else None


_REWRITINGS = (_multiplied_out, together, _over_one_denominator, join_by_function, _joined_afresh, _in_lowest_terms)


def with_plain_bars(expression):
    """sign u as u/|u|, and u²/|u| as |u|, which also has a value at 0."""

    def joined(product):
        powers = dict(part.as_base_exp() for part in product.args)
        for bars, times in powers.items():
            if isinstance(bars, Abs) and times == -1 and (powers.get(bars.args[0], S.Zero) - 2).is_nonnegative:
                product = product / bars.args[0] ** 2 / bars**times * bars
        return product

    return expression.replace(sign, lambda u: u / Abs(u)).replace(lambda part: part.is_Mul, joined)
