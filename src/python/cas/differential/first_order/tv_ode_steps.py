"""Differential equations of first order, by their type. Each method looks at y′ = f(x, y) and answers None when it does not fit."""

from tv_ode_changes import homogeneous, of_a_line
from tv_ode_exact import exact, with_factor
from tv_ode_integrating_factor import bernoulli, linear
from tv_ode_separable import only_x, separable


def first_order(problem):
    """The solutions by the first method that fits, or None."""
    for method in METHODS:
        found = method(problem)
        if found is not None:
            return found
    return None


METHODS = (only_x, separable, linear, homogeneous, bernoulli, exact, with_factor, of_a_line)
