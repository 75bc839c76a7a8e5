"""The types of differential equation that are taught."""

from tv_ode_first_types import FIRST_ORDER
from tv_ode_higher_types import HIGHER_ORDER


def types_for(form):
    """The types of its order, the one that a teacher would try first in front."""
    if form.order > 1:
        return HIGHER_ORDER
    if form.differentials:  # M dx + N dy = 0 is how exact equations are set
        return sorted(FIRST_ORDER, key=lambda kind: kind.id not in ('direct', 'separable', 'exact'))
    return FIRST_ORDER
