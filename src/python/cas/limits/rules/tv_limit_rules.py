"""The moves that undo an indeterminate form, in the order in which a teacher would try them."""

from collections.abc import Callable
from dataclasses import dataclass

from sympy import Expr

from tv_by_derivatives import by_taylor, hopital, product_as_quotient, to_sines
from tv_changes_of_variable import (
    by_stirling,
    cancel_factorials,
    cancel_out,
    exponential_as_variable,
    gap_as_variable,
    inverse_as_variable,
    join_powers,
    same_base,
    without_hyperbolic,
)
from tv_infinite_forms import common_denominator, compare_growth, divide_by_largest, join_exponent, join_logarithms, split_fraction, turn_around
from tv_limit_moves import Move
from tv_limit_values import Way
from tv_zero_over_zero import (
    by_conjugate,
    by_equivalents,
    by_notable_limit,
    cancel_factor,
    cubic_conjugate,
    drop_bars,
    join_roots,
    one_minus_cosine,
)


@dataclass(frozen=True)
class Rule:
    """One way out of some indeterminate forms: gives a Move, or None when it does not fit."""

    forms: tuple
    gives: Callable[[Expr, Way], Move | None]


def next_move(f, way, form, derived=False):
    """The first move that fits; once derivatives are being taken, one goes on with them."""
    for rule in RULES:
        if form in rule.forms and not (derived and rule.gives in BY_TABLE):
            move = rule.gives(f, way)
            if move:
                return move
    return None


BY_TABLE = (by_conjugate, one_minus_cosine, by_notable_limit, by_equivalents)
ZERO, INFINITE, PRODUCT, DIFFERENCE, UNKNOWN = '0/0', '∞/∞', '0·∞', '∞−∞', 'unknown'

RULES = (
    Rule((ZERO, INFINITE, PRODUCT, DIFFERENCE, UNKNOWN), cancel_out),
    Rule((ZERO, INFINITE, PRODUCT, DIFFERENCE, UNKNOWN), cancel_factorials),
    Rule((ZERO, PRODUCT, INFINITE), drop_bars),
    Rule((ZERO, INFINITE), common_denominator),
    Rule((ZERO, INFINITE, PRODUCT), gap_as_variable),
    Rule((ZERO,), cancel_factor),
    Rule((ZERO, INFINITE), join_roots),
    Rule((DIFFERENCE, UNKNOWN), without_hyperbolic),
    Rule((DIFFERENCE,), same_base),
    Rule((DIFFERENCE,), exponential_as_variable),
    Rule((DIFFERENCE,), join_logarithms),
    Rule((DIFFERENCE,), join_exponent),
    Rule((ZERO, DIFFERENCE), by_conjugate),
    Rule((DIFFERENCE,), cubic_conjugate),
    Rule((ZERO,), one_minus_cosine),
    Rule((ZERO, PRODUCT), by_notable_limit),
    Rule((ZERO, PRODUCT), by_equivalents),
    Rule((ZERO, INFINITE, DIFFERENCE), divide_by_largest),
    Rule((ZERO, INFINITE, PRODUCT, DIFFERENCE), turn_around),
    Rule((INFINITE, PRODUCT), compare_growth),
    Rule((INFINITE, PRODUCT), join_powers),
    Rule((INFINITE, PRODUCT, '∞^0', UNKNOWN), by_stirling),
    Rule((INFINITE, PRODUCT), without_hyperbolic),
    Rule((INFINITE, PRODUCT), same_base),
    Rule((ZERO, INFINITE, PRODUCT), exponential_as_variable),
    Rule((ZERO, INFINITE, PRODUCT, DIFFERENCE), inverse_as_variable),
    Rule((PRODUCT, DIFFERENCE), to_sines),
    Rule((DIFFERENCE,), common_denominator),
    Rule((ZERO, INFINITE), split_fraction),
    Rule((ZERO,), by_taylor),
    Rule((ZERO, INFINITE), hopital),
    Rule((PRODUCT,), product_as_quotient),
)
