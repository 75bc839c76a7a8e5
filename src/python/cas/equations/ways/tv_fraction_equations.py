"""Equations with the unknown in a denominator."""

import sympy as sp
from sympy import Add, Mul, S

from tv_board import equal
from tv_core import same_value, spoken, to_latex as L
from tv_root_checks import discard
from tv_solutions import Way, in_order, listed


def fractions_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    terms = [[(term, *sp.fraction(sp.together(term))) for term in Add.make_args(side)] for side in (left, right)]
    common = S.One
    for _, _, below in terms[0] + terms[1]:
        common = sp.lcm(common, below)
    poles = solve(sp.Poly(common, x).as_expr(), S.Zero, unknown, depth=depth + 1).roots if common.has(x) else []
    way = Way()
    if poles:
        way.add(
            'Valores excluidos',
            r',\quad '.join(rf'{L(x)}\ne {L(pole)}' for pole in in_order(poles)),
            'Anulan algún denominador, y no se puede dividir entre 0.',
        )
    cleared = []
    for side in terms:
        pieces = []
        for _, above, below in side:
            rest = sp.factor(sp.cancel(common / below))
            whole = above * rest
            pieces.append(
                Mul(*Mul.make_args(above), *Mul.make_args(rest), evaluate=False)
                if whole.has(Add) and 1 not in (above, rest) and whole != 0
                else whole
            )
        cleared.append(pieces)
    written = [_joined(pieces) for pieces in cleared]
    way.add(
        'Quitar denominadores',
        equal(*written),
        (
            f'Se multiplica todo por {spoken(sp.factor(common))}, que no es 0.'
            if len(spoken(sp.factor(common))) < 40
            else 'Se multiplica todo por el denominador común, que no es 0.'
        ),
    )
    flat = [sp.expand(Add(*pieces)) for pieces in cleared]
    way.follow(solve(flat[0], flat[1], unknown, brief=True, depth=depth + 1))
    if way.always and poles:
        way.always = r',\quad '.join(rf'{L(x)}\ne {L(pole)}' for pole in in_order(poles))
        return way.add('Quitar los valores excluidos', way.always)
    false = [root for root in way.roots if any(_same(root, pole) for pole in poles)]
    which = 'estaba excluido' if len(false) == 1 else 'estaban excluidos'
    return discard(
        way, unknown, false, f'{listed(false) if false else ""} {which}: la ecuación original no tiene sentido ahí.'
    )


def _joined(pieces):
    text = ''
    for piece in pieces:
        written = L(piece)
        text += written if not text else f' {written}' if written.startswith('-') else f' + {written}'
    return text


def _same(a, b):
    return a == b or same_value(a, b, 1e-12) is True
