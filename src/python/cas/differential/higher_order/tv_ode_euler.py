"""Equations of Cauchy and Euler."""

from dataclasses import replace

import sympy as sp
from sympy import Add, S, cos, exp, sin

from tv_core import fresh_letter, sym, to_latex as L
from tv_ode_linear import LinearEquation, characteristic_roots, constant_coefficients, constants, difference_of_roots, root_text
from tv_ode_solutions import GENERAL, Solutions, said, without_bars
from tv_ode_variation import variation_of_parameters
from tv_solutions import equation


def euler_parts(problem):
    """a₀ and a₁ of x²y″ + a₁xy′ + a₀y = g(x), or None."""
    x = problem.x
    if problem.order != 2:
        return None
    parts = [sp.cancel(problem.coefficients[k] / problem.coefficients[2] * x ** (2 - k)) for k in (0, 1)]
    return None if any(a.has(x) for a in parts) else parts


def cauchy_euler(problem, by_variation=False):
    x, y = problem.x, problem.y
    parts = euler_parts(problem)
    if parts is None:
        return None
    a0, a1 = parts
    found = Solutions(technique='Ecuación de Euler', constants=constants(2))
    r = sym('r', True)
    characteristic = sp.expand(r * (r - 1) + a1 * r + a0)
    roots = characteristic_roots(characteristic, r)
    if roots is None:
        return None
    found.add(
        'Probar una potencia',
        rf'{L(y)} = {L(x)}^r \;\Rightarrow\; {equation(characteristic)}',
        f'Cada derivada baja un grado, y el coeficiente lo vuelve a subir: todos los términos llevan {x}^r.',
    )
    found.add('Hallar las raíces', root_text(roots, r))
    basis = []
    for root, times in roots.items():
        real, imaginary = root.as_real_imag()
        if imaginary == 0:
            basis += [x**real * sp.log(x) ** power for power in range(times)]
        elif imaginary.is_positive:
            basis += [x**real * cos(imaginary * sp.log(x)), x**real * sin(imaginary * sp.log(x))]
    if len(basis) != 2:
        return None
    general = Add(*(letter * part for letter, part in zip(found.constants, basis)))
    found.roots_of_letters = any(root.free_symbols for root in roots)
    found.nonzero = difference_of_roots(characteristic, r)
    note = f'Se toma {x} > 0.' + (f' Una raíz doble da también la solución con ln {x}.' if len(roots) == 1 else '')
    if problem.g == 0:
        found.explicit = [general]
        return found.add(GENERAL, said(found, y), note)
    if not by_variation:
        return _in_the_logarithm(problem, (a0, a1 - 1, S.One))
    found.add('Solución homogénea', f'{y}_h = {L(general)}', note)
    found.explicit = [general + without_bars(variation_of_parameters(problem, basis, found))]
    return found.add(GENERAL, said(found, y), f'Es la suma {y}_h + {y}_p.')


def _in_the_logarithm(problem, coefficients):
    """With x = eᵗ an Euler equation has constant coefficients."""
    x, y = problem.x, problem.y
    t = fresh_letter('tuvs', x, y)
    g = sp.powsimp(sp.expand(sp.expand(problem.g / problem.coefficients[2] * x**2).subs(x, exp(t)))).replace(
        sp.log, lambda inside: t if inside == exp(t) else sp.log(inside)
    )
    inner = constant_coefficients(LinearEquation(t, y, coefficients, sp.expand(g)))
    if inner is None:
        return None
    found = replace(inner, technique='Ecuación de Euler', steps=[])
    written = equation(
        Add(*(c * letter for c, letter in zip(coefficients, sp.symbols(f"{y} {y}' {y}''", real=True)))), g
    )
    found.add(
        f'Cambio {x} = e^{t}',
        written,
        f'Las derivadas son ahora respecto de {t} = ln {x}: los coeficientes quedan constantes. Se toma {x} > 0.',
    )
    found.steps += inner.steps[:-1]
    found.explicit = [sp.expand(value, deep=False).subs(t, sp.log(x)) for value in inner.explicit]
    return found.add('Deshacer el cambio', said(found, y), f'{t} = ln {x}, y e^({t}) vuelve a ser {x}.')
