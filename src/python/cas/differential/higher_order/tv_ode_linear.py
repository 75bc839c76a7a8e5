"""Linear differential equations with constant coefficients, by their characteristic equation."""

from dataclasses import dataclass

import sympy as sp
from sympy import Add, S, cos, exp, sin

from tv_core import sym, to_latex as L
from tv_ode_solutions import GENERAL, Solutions, said
from tv_ode_undetermined import undetermined_coefficients
from tv_ode_variation import variation_of_parameters
from tv_polynomials import polynomial_way
from tv_solutions import Unknown, equation


@dataclass(frozen=True)
class LinearEquation:
    """a₀·y + a₁·y′ + … = g(x); `coefficients` in that order."""

    x: sp.Symbol
    y: sp.Symbol
    coefficients: tuple
    g: sp.Expr

    @property
    def order(self):
        return len(self.coefficients) - 1


def constants(count):
    return tuple(sym(f'C_{i + 1}') for i in range(count))


def constant_coefficients(problem, by_variation=False):
    x, y = problem.x, problem.y
    if any(coefficient.has(x) for coefficient in problem.coefficients):
        return None
    found = Solutions(technique='Lineal con coeficientes constantes', constants=constants(problem.order))
    r = (
        sym('r', True)
        if 'r' not in {symbol.name for c in problem.coefficients for symbol in c.free_symbols}
        else sym('m', True)
    )
    characteristic = Add(*(c * r**k for k, c in enumerate(problem.coefficients)))
    roots = characteristic_roots(characteristic, r)
    if roots is None:
        return None
    listed_roots = root_text(roots, r)
    if problem.g == 0:
        found.add(
            'Ecuación característica',
            equation(characteristic),
            f'Se prueba {y} = e^({r}{x}): cada derivada multiplica por {r}.',
        )
        if sp.factor(characteristic).is_Mul and problem.order > 2:
            found.add('Factorizar', equation(sp.factor(characteristic)))
        found.add('Hallar las raíces', listed_roots)
    else:
        found.add(
            'Ecuación característica',
            rf'{equation(characteristic)} \;\Rightarrow\; {listed_roots}',
            'Primero se resuelve con 0 a la derecha.',
        )
    basis = _basis(roots, x)
    general = _combined(basis, found.constants)
    found.roots_of_letters = any(root.free_symbols for root in roots)
    found.nonzero = difference_of_roots(characteristic, r)
    if any(root.has(sp.Float) for root in roots):
        found.warnings.append('Las raíces de la ecuación característica son valores aproximados.')
    if problem.g == 0:
        found.explicit = [general]
        return found.add(GENERAL, said(found, y), _root_note(roots, x))
    found.add('Solución homogénea', f'{y}_h = {L(general)}', _root_note(roots, x))
    particular = None if by_variation else undetermined_coefficients(problem, roots, found)
    particular = particular or variation_of_parameters(problem, [part for part, _ in basis], found)
    if particular is None:
        return None
    found.explicit = [_joined(general, particular)]
    return found.add(GENERAL, said(found, y), f'Es la suma {y}_h + {y}_p.')


def characteristic_roots(characteristic, r):
    """Every root with how often it counts."""
    roots = {}
    for factor, times in sp.factor_list(characteristic, r)[1]:
        if not factor.has(r):
            continue
        way = polynomial_way(factor, S.Zero, Unknown(r, True), brief=True)
        if way is None or not way.roots:
            return None
        for root in way.roots:
            roots[root] = roots.get(root, 0) + times
    return roots


def difference_of_roots(characteristic, r):
    """What is 0 when two of the roots that count as different are the same."""
    return sp.discriminant(sp.Mul(*(factor for factor, _ in sp.factor_list(characteristic, r)[1])), r)


def root_text(roots, r):
    parts, done = [], set()
    for root, times in roots.items():
        if root in done:
            continue
        real, imaginary = _parts(root)
        if imaginary != 0 and _mirror(root) in roots:
            done.add(_mirror(root))
            size = abs(imaginary) if imaginary.is_number else imaginary
            text = rf'{L(r)} = {L(real) + " " if real != 0 else ""}\pm {L(size * S.ImaginaryUnit)}'
        else:
            text = f'{L(r)} {chr(92) + "approx" if root.has(sp.Float) else "="} {L(root)}'
        parts.append(
            text + (r'\ \text{(doble)}' if times == 2 else rf'\ \text{{({times} veces)}}' if times > 2 else '')
        )
    return r',\quad '.join(parts)


def _root_note(roots, x):
    notes = []
    if any(_parts(root)[1] != 0 for root in roots):
        notes.append('Con raíces α ± βi, α va a la exponencial y β al seno y al coseno.')
    if any(times > 1 for times in roots.values()):
        notes.append(f'Una raíz repetida da también soluciones multiplicadas por {x}.')
    return ' '.join(notes) or 'Cada raíz r da una solución e^(rx), y se suman con dos constantes.'.replace(
        'dos constantes', 'constantes'
    )


def _basis(roots, x):
    """(solution, the exponential in front of it), in the order in which a textbook writes them."""
    found, done = [], set()
    for root, times in roots.items():
        if root in done:
            continue
        real, imaginary = _parts(root)
        front = exp(real * x)
        for power in range(times):
            if imaginary == 0:
                found.append((x**power * front, front))
            else:
                size = abs(imaginary) if imaginary.is_number else imaginary
                found += [(x**power * front * cos(size * x), front), (x**power * front * sin(size * x), front)]
        done.add(_mirror(root))
    return found


def _parts(root):
    """Real and imaginary part; a root of letters without an i in it counts as real."""
    if not root.free_symbols:
        return root.as_real_imag()
    flat = sp.expand(root)
    return flat.coeff(S.ImaginaryUnit, 0), flat.coeff(S.ImaginaryUnit, 1)


def _mirror(root):
    real, imaginary = _parts(root)
    return real - S.ImaginaryUnit * imaginary if root.free_symbols else sp.conjugate(root)


def _combined(basis, letters):
    """C₁, C₂ … times the solutions, with a shared exponential taken out: e^(−x)(C₁ cos 2x + C₂ sin 2x)."""
    groups = {}
    for letter, (part, front) in zip(letters, basis):
        groups.setdefault(front, []).append(letter * sp.powsimp(part / front))
    return Add(*(front * Add(*parts) for front, parts in groups.items()))


def _joined(general, particular):
    return general + particular
