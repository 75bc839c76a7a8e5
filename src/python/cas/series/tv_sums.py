"""Sums and products over a range, finite or infinite."""

import re

from sympy import (
    Integer,
    Piecewise,
    Product,
    S,
    Sum,
    Symbol,
    expand,
    expand_log,
    factor,
    fraction,
    harmonic,
    limit,
    log,
    powsimp,
    product,
    simplify,
    solve,
    summation,
    together,
)

from tv_core import UserError, decimal, parse, result, to_text, typed_latex, value_at
from tv_core import to_latex as L
from tv_names import MAX_DIGITS, TOO_BIG
from tv_patience import within
from tv_sum_steps import converges, numeric_value, product_steps, sum_steps, why_divergent
from tv_syntax import is_name

PATIENCE = 4  # seconds for the sum itself; less for everything around it


def op_summation(request):
    """Σ of `expr` for `var` from `lower` to `upper`."""
    return _total(request, Sum, summation, 'La suma')


def op_product(request):
    """Π of `expr` for `var` from `lower` to `upper`."""
    return _total(request, Product, product, 'El producto')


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
    _refuse_poles(term, k, lower, upper)
    unevaluated = kind(term, (k, lower, upper))
    value, warnings = _branch(within(PATIENCE, lambda: evaluate(term, (k, lower, upper)), unevaluated), word)
    if value.has(Sum, Product):
        again, more = _retry(kind, term, k, lower, upper, word)
        if again is not None and not again.has(Sum, Product) and not again.is_infinite:
            value, warnings = again, warnings + more
    value = _tidy(value)
    if value is S.NaN:
        return _diverges(kind, unevaluated, warnings, shown)
    if value.is_Rational and max(abs(value.p), value.q).bit_length() > MAX_DIGITS * 3.32:
        raise UserError(TOO_BIG)
    if value.has(Sum, Product):
        return _without_closed_form(kind, unevaluated, value, warnings, shown)
    if _differs(kind, term, k, lower, upper, value):
        warnings.append('La comprobación con números no confirma este resultado. Revísalo.')
    tell = sum_steps if kind is Sum else product_steps
    steps = [] if value.has(S.NaN) else tell(term, k, lower, upper, value, shown)
    if value.has(harmonic):
        warnings.append('Hₙ = 1 + 1/2 + … + 1/n es el número armónico; en texto, harmonic(n).')
    fields = {'numeric': False} if value.is_infinite else {}
    return result(value, warnings=warnings, inputLatex=shown, steps=steps, **fields)


def _shown(kind, typed, name, lower, upper):
    """The sum as it was typed."""
    sign = r'\sum' if kind is Sum else r'\prod'
    index = Symbol(name, integer=True)
    body = typed_latex(typed, {name: index})
    if parse(typed, {name: index}, evaluate=False).is_Add:
        body = rf'\left({body}\right)'
    return rf'{sign}_{{{L(index)}={L(lower)}}}^{{{L(upper)}}} {body}'


def _refuse_poles(term, k, lower, upper):
    below = fraction(together(term))[1]
    if not below.has(k):
        return
    try:
        roots = within(1, lambda: solve(below, k), [])
    except (NotImplementedError, ValueError, TypeError, AttributeError):
        return
    for root in roots:
        if getattr(root, 'is_integer', False) and (root - lower).is_nonnegative and (upper - root).is_nonnegative:
            raise UserError(f'El término no está definido en {k} = {to_text(root)} (división entre cero).')


def _branch(value, word):
    """One formula out of SymPy's piecewise answers, with a warning that tells the other cases."""
    if not isinstance(value, Piecewise):
        return value, []
    first, last = value.args[0], value.args[-1]
    if last.cond == True and last.expr.has(Sum, Product):  # noqa: E712 (a SymPy truth value)
        return first.expr, [f'{word} converge solo si {_condition(first.cond)}; si no, diverge.']
    general = next((part.expr for part in value.args if part.cond == True), first.expr)  # noqa: E712
    cases = [f'si {_condition(part.cond)}: {to_text(part.expr)}' for part in value.args if part.cond != True]  # noqa: E712
    return general, [f'Fórmula del caso general; {"; ".join(cases)}.'] if cases else []


def _condition(condition):
    text = to_text(condition).replace('!=', '≠')
    text = re.sub(r'Eq\((.+?), (.+?)\)$', r'\1 = \2', text)
    text = re.sub(r'Ne\((.+?), (.+?)\)$', r'\1 ≠ \2', text)
    return re.sub(r'\b[Aa]bs\(([^()]*)\)', r'|\1|', text)


def _retry(kind, term, k, lower, upper, word):
    """A second form of the term: logarithms taken apart for a sum, factors for a product."""

    def again():
        if kind is Sum:
            apart = term.replace(log, lambda inside: expand_log(log(together(inside)), force=True))
            return summation(apart, (k, lower, upper))
        if upper is not S.Infinity:
            return product(factor(term), (k, lower, upper))
        last = Symbol('N', integer=True, positive=True)
        partial = product(factor(term), (k, lower, last))
        return None if partial.has(Product) else limit(simplify(partial), last, S.Infinity)

    try:
        value = within(3, again)
    except (NotImplementedError, ValueError, TypeError, AttributeError, RecursionError):
        return None, []
    return (None, []) if value is None else _branch(value, word)


def _tidy(value):
    value = powsimp(within(2, lambda: simplify(value), value))
    symbols = value.free_symbols
    if symbols and not value.has(Sum, Product) and value.is_polynomial(*symbols):
        return factor(value)
    above, below = fraction(value)
    if above.could_extract_minus_sign() and below.is_Add and below.could_extract_minus_sign() is False:
        return -above / expand(-below)  # 1/(1 - r) rather than -1/(r - 1)
    return value


def _without_closed_form(kind, unevaluated, value, warnings, shown):
    _, lower, upper = unevaluated.limits[0]
    convergent = None
    if upper is S.Infinity or lower is S.NegativeInfinity:
        convergent = converges(unevaluated)
    if convergent is False:
        return _diverges(kind, unevaluated, warnings, shown)
    number = numeric_value(unevaluated) if convergent or upper.is_number and upper.is_finite else None
    if convergent and number is not None:
        number = decimal(number, 15)
        return result(
            unevaluated,
            numeric=number,
            inputLatex=shown,
            warnings=[*warnings, f'Sin forma cerrada; valor numérico ≈ {number}.'],
        )
    numeric = decimal(number) if number is not None else False
    return result(
        unevaluated, numeric=numeric, inputLatex=shown, warnings=[*warnings, 'SymPy no encontró una forma cerrada.']
    )


def _diverges(kind, unevaluated, warnings, shown):
    whole = 'La serie diverge.' if kind is Sum else 'El producto infinito diverge.'
    return result(
        S.NaN,
        latex=r'\text{diverge}',
        text='diverge',
        numeric=False,
        inputLatex=shown,
        warnings=[*warnings, whole],
        steps=why_divergent(unevaluated, shown),
    )


def _differs(kind, term, k, lower, upper, value):
    """Whether adding the terms one by one gives something else. False when it cannot be told."""
    if not lower.is_Integer or upper.has(k):
        return False
    if upper is S.Infinity:
        return not value.free_symbols and _strays(kind, term, k, int(lower), value)
    if upper.is_Symbol:
        count = lower + 4 if lower > -4 else Integer(4)
        term, value, upper = term.subs(upper, count), value.subs(upper, count), count
    if not upper.is_Integer or upper - lower > 60:
        return False
    letters = {letter: 0.3 + 0.1 * i for i, letter in enumerate(sorted(term.free_symbols - {k}, key=str))}
    try:
        total = 0 if kind is Sum else 1
        for index in range(int(lower), int(upper) + 1):
            part = complex(term.subs(k, index).evalf(subs=letters))
            total = total + part if kind is Sum else total * part
        found = complex(value.evalf(subs=letters))
    except (TypeError, ValueError, OverflowError, ZeroDivisionError):
        return False
    return abs(found - total) > 1e-8 * max(1, abs(total))


def _strays(kind, term, k, lower, value):
    """Whether the partial results of an infinite sum or product do not come closer to its value."""
    if value.is_infinite:
        return False
    target, total, gaps = value_at(value, {}), 0 if kind is Sum else 1, []
    for index in range(lower, lower + 120):
        part = value_at(term, {k: index})
        if part is None or target is None:
            return False
        total = total + part if kind is Sum else total * part
        if index in (lower + 29, lower + 119):
            gaps.append(abs(total - target))
    return gaps[1] > 1e-9 * max(1, abs(target)) and gaps[1] > 0.9 * gaps[0]
