"""The operation `radicals`: moves roots out of a denominator or a numerator, and simplifies sums of roots."""

from dataclasses import dataclass

import sympy as sp
from sympy import Add, Integer, Mul, Pow, Rational, S

from tv_board import equal, rows
from tv_core import UserError, factor_latex, parse, result, same_value, step, to_latex as L, typed_latex
from tv_foreign_text import UNFIT
from tv_perfect_powers import out_of_roots

MOST_ROUNDS = 4


def op_radicals(request):
    """`sub`: rationalize (with `side` den or num) or simplify; `expr`: the expression."""
    text = str(request.get('expr') or '')
    typed_form = parse(text, evaluate=False)
    if not isinstance(typed_form, sp.Expr):
        raise UserError('Escribe una expresión con raíces, como 2/(sqrt(3) - 1).')
    sub = request.get('sub')
    if sub == 'simplify':
        return _simplify(typed_form, typed_latex(text))
    if sub == 'rationalize':
        return _rationalize(typed_form, typed_latex(text), 'num' if request.get('side') == 'num' else 'den')
    raise UserError(f'Operación de radicales desconocida: {sub}')


def _rationalize(typed_form, typed, side):
    above, below = _as_fraction(typed_form)
    if not _has_roots(above if side == 'num' else below):
        place = 'numerador' if side == 'num' else 'denominador'
        raise UserError(f'El {place} no tiene raíces que quitar.')
    steps = []
    for _ in range(MOST_ROUNDS):
        target = above if side == 'num' else below
        if not _has_roots(target):
            break
        move = _partner(target)
        if move is None:
            raise UserError('No sé racionalizar esta expresión: prueba con raíces cuadradas o cúbicas.')
        multiplied = rf'\frac{{{L(above)}}}{{{L(below)}}} = \frac{{{_times(above, move.factor)}}}{{{_times(below, move.factor)}}}'
        steps.append(
            step(move.title, multiplied, move.why if not any(s.get('why') == move.why for s in steps) else None)
        )
        if side == 'num':
            above, below = move.product, below * move.factor
        else:
            above, below = above * move.factor, move.product
            above = sp.expand(above) if not above.free_symbols else above
        steps.append(step('Multiplicar', rf'= \frac{{{L(above)}}}{{{L(below)}}}'))
    if _has_roots(above if side == 'num' else below):
        raise UserError('No conseguí quitar todas las raíces.')
    found = _shared_out(above, below)
    if steps[-1]['latex'] != f'= {L(found)}':
        steps.append(step('Simplificar', f'= {L(found)}'))
    if same_value(typed_form.doit(), found) is False:
        raise UserError(UNFIT)
    return result(found, inputLatex=typed, steps=steps)


@dataclass(frozen=True)
class Partner:
    """What to multiply by, and the product that no longer has those roots."""

    factor: sp.Expr
    product: sp.Expr
    title: str
    why: str


def _as_fraction(expression):
    """Numerator and denominator as typed, each worked out on its own: 1/√2 stays a fraction."""
    if expression.is_Add:
        parts = [_as_fraction(part) for part in expression.args]
        below = Mul(*dict.fromkeys(part[1] for part in parts))
        return (
            sp.expand(
                Add(
                    *(
                        (
                            above * sp.cancel(below / under)
                            if not _has_roots(under)
                            else above * Mul(*(other for other in dict.fromkeys(p[1] for p in parts) if other != under))
                        )
                        for above, under in parts
                    )
                )
            ),
            below,
        )
    above, below = [], []
    for factor in Mul.make_args(expression):
        if factor.is_Pow and factor.exp.is_number and factor.exp.is_negative:
            below.append(Pow(factor.base.doit(), -factor.exp))
        elif factor.is_Rational and factor.q != 1:
            above.append(Integer(factor.p))
            below.append(Integer(factor.q))
        else:
            above.append(factor.doit())
    return Mul(*above), Mul(*below)


def _has_roots(expression):
    return any(power.exp.is_Rational and power.exp.q > 1 for power in expression.atoms(Pow))


def _index(term):
    return max((power.exp.q for power in term.atoms(Pow) if power.exp.is_Rational), default=1)


def _partner(target):
    terms = Add.make_args(sp.expand(target) if not target.free_symbols else target)
    if len(terms) == 1:
        factor = S.One
        for part in Mul.make_args(terms[0]):
            base, power = part.as_base_exp()
            if power.is_Rational and power.q > 1:
                factor *= Pow(base, Rational(-power.p % power.q, power.q))
        return Partner(
            factor,
            sp.powdenest(terms[0] * factor),
            'Multiplicar por la raíz',
            'Arriba y abajo, para que el valor no cambie. La raíz se completa hasta una potencia exacta.',
        )
    index = max(_index(term) for term in terms)
    if index == 2 or (index == 4 and len(terms) == 2):
        last = next(term for term in reversed(terms) if _index(term) == index)
        rest = Add(*(term for term in terms if term is not last))
        factor = rest - last
        turned = factor.is_negative or all(term.could_extract_minus_sign() for term in Add.make_args(factor))
        factor = sp.expand(-factor) if turned else factor
        product = sp.expand(sp.expand(rest**2) - sp.expand(last**2))
        return Partner(
            factor,
            -product if turned else product,
            'Multiplicar por el conjugado',
            'Arriba y abajo. Como (a − b)(a + b) = a² − b², las raíces quedan al cuadrado.',
        )
    if index == 3 and len(terms) == 2:
        a, b = terms
        minus = a.could_extract_minus_sign() or b.could_extract_minus_sign()
        return Partner(
            sp.expand(a**2 - a * b + b**2),
            sp.expand(a**3 + b**3),
            f'Completar la {"diferencia" if minus else "suma"} de cubos',
            (
                'a³ − b³ = (a − b)(a² + ab + b²): así cada raíz queda al cubo.'
                if minus
                else 'a³ + b³ = (a + b)(a² − ab + b²): así cada raíz queda al cubo.'
            ),
        )
    return None


def _times(a, b):
    if a == 1:
        return L(b)
    first = factor_latex(a) if a.is_Add else L(a)
    second = rf'\left({L(b)}\right)' if b.is_Add or L(b).startswith('-') else L(b)
    return rf'{first} \cdot {second}' if not a.is_Add and not b.is_Add else f'{first} {second}'


def _shared_out(above, below):
    """The quotient with common numbers and factors cancelled; √x/x must not fall back to 1/√x."""
    if below.is_Rational:
        divided = sp.expand(above / below)
        together = sp.together(divided)
        return divided if together.count_ops() > divided.count_ops() else together
    above, below = _cancelled(above, below)
    return above if below == 1 else Mul(above, Pow(below, -1, evaluate=False), evaluate=False)


def _cancelled(above, below):
    """Takes out what both share and leaves the roots alone: x/(x(√(x + 4) + 2)) is 1/(√(x + 4) + 2)."""
    roots = {
        power: sp.Dummy() for power in above.atoms(Pow) | below.atoms(Pow) if power.exp.is_Rational and power.exp.q > 1
    }
    back = {letter: power for power, letter in roots.items()}
    above, below = sp.fraction(sp.cancel(above.xreplace(roots) / below.xreplace(roots)))
    if below.could_extract_minus_sign():
        above, below = sp.expand(-above), sp.expand(-below)
    return sp.factor(above).xreplace(back), sp.factor(below).xreplace(back)


def _simplify(typed_form, typed):
    found = typed_form.doit()
    found = sp.sqrtdenest(sp.expand(found)) if not found.free_symbols else sp.expand(out_of_roots(found))
    found = sp.radsimp(found) if _has_roots(sp.denom(found)) else found
    steps, lines = [], []
    for root in sorted(
        (power for power in typed_form.atoms(Pow) if power.exp.is_Rational and power.exp.q > 1),
        key=lambda power: power.sort_key(),
    ):
        plain = out_of_roots(root.doit())
        if plain != root and L(plain) != L(root) and not plain.is_Pow:
            lines.append(_taken_out(root, plain))
    if lines:
        steps.append(
            step(
                'Extraer factores',
                rows(*dict.fromkeys(lines)),
                'Se separa la mayor potencia exacta que divide al radicando.',
            )
        )
    for root in (
        power
        for power in typed_form.doit().atoms(Pow)
        if power.exp == S.Half and power.base.is_Add and not power.free_symbols
    ):
        plain = sp.sqrtdenest(root)
        if plain != root:
            inside = rf'\left({L(plain)}\right)^2 = {L(sp.expand(plain**2))}'
            steps.append(
                step(
                    'Desanidar la raíz',
                    rows(inside, equal(L(root), L(plain))),
                    'El radicando es un cuadrado perfecto: (√a ± √b)² = a + b ± 2√(ab).',
                )
            )
    if not steps or f'= {L(found)}' not in steps[-1]['latex']:
        title = 'Sumar las semejantes' if typed_form.is_Add else 'Simplificar'
        steps.append(
            step(
                title,
                equal(typed, L(found)),
                'Solo se suman raíces con el mismo índice y el mismo radicando.' if typed_form.is_Add else None,
            )
        )
    if found == typed_form or L(found) == typed:
        return result(
            found,
            inputLatex=typed,
            steps=[step('Ya está simplificada', L(found), 'Ningún radicando tiene factores que puedan salir.')],
        )
    if same_value(typed_form.doit(), found) is False:
        raise UserError(UNFIT)
    return result(found, inputLatex=typed, steps=steps)


def _taken_out(root, plain):
    """√12 = √(4·3) = 2√3."""
    outside, inside = S.One, S.One
    for factor in Mul.make_args(plain):
        if factor.is_Pow and factor.exp.is_Rational and factor.exp.q > 1:
            inside *= factor**root.exp.q
        else:
            outside *= factor
    index = '' if root.exp.q == 2 else f'[{root.exp.q}]'
    if outside.is_Integer and inside.is_Integer and inside != 1 and outside != 1:
        split = rf'\sqrt{index}{{{outside}^{root.exp.q} \cdot {inside}}}'
        return equal(L(root), split, L(plain))
    return equal(L(root), L(plain))
