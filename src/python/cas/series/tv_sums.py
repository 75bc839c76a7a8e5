"""Sums and products over a range, finite or infinite."""

from sympy import (
    Abs,
    Eq,
    I,
    Mul,
    Piecewise,
    Product,
    RisingFactorial,
    S,
    Sum,
    Symbol,
    exp_polar,
    expand,
    expand_func,
    expand_log,
    factor,
    factor_terms,
    fraction,
    gamma,
    gammasimp,
    harmonic,
    hyper,
    lerchphi,
    limit,
    log,
    piecewise_fold,
    powsimp,
    product,
    radsimp,
    simplify,
    summation,
    together,
)
from sympy.concrete.gosper import gosper_term
from sympy.core.relational import Relational

from tv_case_answers import case_record
from tv_core import UserError, inexact_result, parse, result, spoken, to_text, typed_latex
from tv_core import to_latex as L
from tv_names import MAX_DIGITS, TOO_BIG
from tv_patience import within
from tv_convergence import converges, numeric_value, why_divergent
from tv_solutions import listed
from tv_sum_checks import converges_at, fails_at, refuse_undefined_terms, refuted, samples_around
from tv_sum_steps import common_ratio, product_steps, sum_steps
from tv_syntax import is_name
from tv_values import has_value

PATIENCE = 4  # seconds for the sum itself; less for everything around it


def op_summation(request):
    """Σ of `expr` for `var` from `lower` to `upper`."""
    return _total(request, Sum, _summation, 'La suma')


def op_product(request):
    """Π of `expr` for `var` from `lower` to `upper`."""
    return _total(request, Product, product, 'El producto')


def _summation(term, limits):
    """A fraction that telescopes is added up at once; SymPy takes seconds to see it."""
    k, lower, upper = limits
    powers = [part for part in Mul.make_args(factor_terms(term)) if part.is_Pow and part.exp.has(k)]
    pace = simplify(powers[0].subs(k, k + 1) / powers[0]) if len(powers) == 1 else S.One
    rest = term / powers[0] if pace.is_Rational and pace != 1 else term
    if term.free_symbols == {k} and rest.is_rational_function(k) and not term.is_polynomial(k) and lower.is_Integer:
        ratio = gosper_term(term, k)
        if ratio is not None and (upper.is_finite or -1 < pace <= 1):
            before = factor(ratio * term)
            last = before.subs(k, upper + 1) if upper.is_finite else limit(before, k, upper) if pace == 1 else 0
            return last - before.subs(k, lower)
    if term.free_symbols == {k} and fraction(term)[1].is_Add and not term.is_rational_function(k):
        rationalised = expand(radsimp(term))  # 1/(√k + √(k + 1)) is √(k + 1) − √k
        if rationalised.is_Add and all(fraction(part)[1].is_number for part in rationalised.args) and upper.is_finite:
            return summation(rationalised, limits)
    return summation(term, limits)


def _total(request, kind, evaluate, word):
    name = (request.get('var') or '').strip() or 'k'
    if not is_name(name):
        raise UserError(f'«{name}» no es una variable.')
    k = Symbol(name, integer=True)
    typed = request.get('expr') or ''
    term = parse(typed, {name: k})
    lower, upper = parse(request.get('lower') or '1'), parse(request.get('upper') or 'n', {name: k})
    if any(getattr(part, 'is_Matrix', False) or part.is_Relational for part in (term, lower, upper)):
        raise UserError('Escribe un término y dos límites, como en 1/k^2, k, 1, 10.')
    if any(limit.is_number and limit.is_finite and not limit.is_integer for limit in (lower, upper)):
        raise UserError('Los límites deben ser números enteros, ∞ o −∞.')
    last = upper if upper.is_Symbol and upper != k and lower.is_number else None
    if upper.is_Symbol and upper != k:
        count = Symbol(upper.name, integer=True, positive=True)
        term, upper = term.subs(upper, count), count
    shown = _shown(kind, typed, name, lower, upper)
    if (upper - lower).is_negative:
        empty = S.Zero if kind is Sum else S.One
        return result(
            empty,
            inputLatex=shown,
            warnings=[
                f'{word} no tiene términos: el límite inferior ({to_text(lower)}) es mayor que el superior ({to_text(upper)}).'
            ],
        )
    refuse_undefined_terms(term, k, lower, upper)
    unevaluated = kind(term, (k, lower, upper))
    value, warnings, where = _branch(
        within(PATIENCE, lambda: evaluate(term, (k, lower, upper)), unevaluated), unevaluated
    )
    if value.has(Sum, Product):
        again, more, within_it = _retry(kind, term, k, lower, upper)
        if again is not None and not again.has(Sum, Product) and not again.is_infinite:
            value, warnings, where = again, warnings + more, within_it
    if value.has(I) and not term.has(I):  # ∏(k² + 1), in powers that rise from complex numbers
        value = _telescoped(value)
        value = unevaluated if value.has(I) else value
    value = _tidy(value)
    if value.is_Rational and max(abs(value.p), value.q).bit_length() > MAX_DIGITS * 3.32:
        raise UserError(TOO_BIG)
    unfit = value.has(Sum, Product, S.NaN, S.ComplexInfinity, hyper, lerchphi, exp_polar)
    if not unfit and not warnings and upper is S.Infinity and term.free_symbols - {k} and has_value(value):
        samples = samples_around(S.true, unevaluated)
        unfit = any(fails_at(value, unevaluated, sample) for sample in samples)
        warnings = _exceptions(_gaps(value, unevaluated, samples))
    if unfit or refuted(value, unevaluated):
        return _without_closed_form(kind, unevaluated, shown)
    tell = sum_steps if kind is Sum else product_steps
    steps = tell(term, k, lower, upper, value, shown)
    for power in sorted({part.args[1:] for part in value.atoms(harmonic)}, key=str):
        warnings.append(
            f'El número armónico de orden {power[0]} es la suma de los 1/{spoken(k ** power[0])}; en texto, harmonic(n, {power[0]}).'
            if power
            else 'Hₙ = 1 + 1/2 + … + 1/n es el número armónico; en texto, harmonic(n).'
        )
    fields = {'numeric': False} if value.is_infinite else {}
    if where:
        condition, told = where
        fields |= {'told': told, 'cases': [case_record(value, condition)]}
    elif last:
        fields |= {'told': '', 'cases': [{**case_record(value, last >= lower), 'whole': last.name}]}
    return result(value, warnings=warnings, inputLatex=shown, steps=steps, **fields)


def _shown(kind, typed, name, lower, upper):
    """The sum as it was typed."""
    sign = r'\sum' if kind is Sum else r'\prod'
    index = Symbol(name, integer=True)
    body = typed_latex(typed, {name: index})
    if parse(typed, {name: index}, evaluate=False).is_Add:
        body = rf'\left({body}\right)'
    return rf'{sign}_{{{L(index)}={L(lower)}}}^{{{L(upper)}}} {body}'


def _branch(value, whole):
    """One formula out of SymPy's piecewise answers, warnings that tell the other cases, and `where` alone it is known to hold.

    That is a condition and the warning that is needless for whoever heeds it, or None.
    """
    value = piecewise_fold(value)
    if not isinstance(value, Piecewise):
        return value, [], None
    first, last = value.args[0], value.args[-1]
    if last.cond == True and last.expr.has(Sum, Product):  # noqa: E712 (a SymPy truth value)
        if not any(end.is_infinite for end in whole.limits[0][1:]):
            return first.expr, [], None  # a finite sum has nothing to converge; the numbers will tell whether it holds
        return _where_convergent(first.expr, _plain(first.cond), whole)
    general = next((part.expr for part in value.args if part.cond == True), first.expr)  # noqa: E712
    cases = [
        f'si {spoken(_plain(part.cond))}: {spoken(part.expr)}' for part in value.args if part.cond != True
    ]  # noqa: E712
    return general, [f'Fórmula del caso general; {"; ".join(cases)}.'] if cases else [], None


def _where_convergent(value, condition, whole):
    """The formula with its condition, after trying numbers on both sides of it and on its edges."""
    word = 'La suma' if isinstance(whole, Sum) else 'El producto'
    inside, outside = [], []
    for sample in samples_around(condition, whole):
        (inside if condition.subs(sample) == S.true else outside).append(sample)
    if any(fails_at(value, whole, sample) for sample in inside):
        return whole, [], None
    beyond = [sample for sample in outside if converges_at(whole, sample)]
    said = f'La fórmula vale si {spoken(condition)}.'
    warning = said if beyond else f'{word} converge solo si {spoken(condition)}; si no, diverge.'
    return value, [warning, *_exceptions([*beyond, *_gaps(_tidy(value), whole, inside)])], (condition, '' if beyond else warning)


def _gaps(value, whole, samples):
    """The samples with which the series converges although its formula has no value: (eˣ − 1)/x at 0."""
    return [sample for sample in samples if not has_value(value.subs(sample)) and converges_at(whole, sample)]


def _exceptions(samples):
    places = [spoken(Eq(*pair)) for sample in samples if len(sample) == 1 for pair in sample.items()]
    return [f'Con {listed(places, "o")} converge, pero la fórmula no sirve.'] if places else []


def _plain(condition):
    """A tangle of conditions on one letter as the interval that it is."""
    letter, *others = condition.free_symbols
    if others or condition.is_Relational and condition.lhs in (letter, Abs(letter)):
        return condition
    try:
        plain = within(1, lambda: condition.as_set().as_relational(letter), condition)
        sides = plain.atoms(Relational)
        return plain.xreplace({side: S.true if not has_value(side) else side.canonical for side in sides})
    except (NotImplementedError, ValueError, TypeError):
        return condition


def _retry(kind, term, k, lower, upper):
    """A second form of the term: a geometric one or logarithms taken apart for a sum, factors for a product."""

    def again():
        if kind is Sum and upper is S.Infinity and (ratio := common_ratio(term, k)) is not None and ratio.free_symbols:
            return Piecewise((term.subs(k, lower) / (1 - ratio), abs(ratio) < 1), (Sum(term, (k, lower, upper)), True))
        if kind is Sum and isinstance(term, log) and term.args[0].is_rational_function(k):
            whole = total_product(term.args[0])
            if whole is not None and whole.is_positive:
                return log(whole)
        if kind is Sum:
            apart = term.replace(log, lambda inside: expand_log(log(together(inside)), force=True))
            return summation(apart, (k, lower, upper))
        return total_product(term)

    def total_product(term):
        if upper is not S.Infinity:
            return product(factor(term), (k, lower, upper))
        last = Symbol('N', integer=True, positive=True)
        partial = product(factor(term), (k, lower, last))
        return None if partial.has(Product) else limit(simplify(partial), last, S.Infinity)

    try:
        value = within(3, again)
    except (NotImplementedError, ValueError, TypeError, AttributeError, RecursionError):
        return None, [], None
    return (None, [], None) if value is None else _branch(value, kind(term, (k, lower, upper)))


def _telescoped(value):
    """Rising powers as gamma functions, which cancel where the factors of one term come back in the next."""
    value = value.replace(RisingFactorial, lambda base, count: gamma(base + count) / gamma(base))
    return within(2, lambda: factor(expand(gammasimp(expand_func(value)))), value)


def _tidy(value):
    if value.has(Sum, Product):
        return value
    value = powsimp(within(2, lambda: simplify(value), value))
    symbols = value.free_symbols
    if (
        symbols
        and not value.has(Sum, Product)
        and (
            value.is_polynomial(*symbols)
            or value.is_rational_function(*symbols)
            and all(symbol.is_integer for symbol in symbols)
        )
    ):
        return factor(value)
    above, below = fraction(value)
    if above.could_extract_minus_sign() and below.is_Add and below.could_extract_minus_sign() is False:
        return -above / expand(-below)  # 1/(1 - r) rather than -1/(r - 1)
    return value


def _without_closed_form(kind, unevaluated, shown):
    _, lower, upper = unevaluated.limits[0]
    endless = lower.is_infinite or upper.is_infinite
    convergent = converges(unevaluated) if endless and not unevaluated.free_symbols else None
    if convergent is False:
        return _diverges(kind, unevaluated, shown)
    number = numeric_value(unevaluated) if convergent or not endless and not unevaluated.free_symbols else None
    if number is None:
        raise UserError(
            ('Converge, pero no' if convergent else 'No') + ' encontré una forma cerrada ni un valor fiable.'
        )
    return inexact_result(number, shown, digits=15)


def _diverges(kind, unevaluated, shown):
    whole = 'La serie diverge.' if kind is Sum else 'El producto infinito diverge.'
    return result(
        S.NaN,
        latex=r'\text{diverge}',
        text='diverge',
        numeric=False,
        inputLatex=shown,
        warnings=[whole],
        steps=why_divergent(unevaluated, shown),
    )
