"""Orthogonal coordinate systems, and the differential operators in them. A vector is a list of three components."""

from dataclasses import dataclass

import sympy as sp

from tv_core import UserError, parse, spoken, sym
from tv_field_forms import vanishes
from tv_iterated import value_and_size

_RHO = 'sqrt(x^2+y^2)'
_ELLIPTIC = 'a*sqrt(sinh(mu)^2+sin(nu)^2)'
_COSH_MU = '((sqrt((x+a)^2+y^2)+sqrt((x-a)^2+y^2))/(2*a))'
_TORUS = '(cosh(tau)-cos(sigma))'

# id → coordinates, scale factors, (x, y, z) in the coordinates, and the coordinates in x, y, z. All are right-handed.
SYSTEMS = {
    'cartesian': ('x y z', '1 1 1', 'x y z', 'x y z'),
    'polar': ('r theta z', '1 r 1', 'r*cos(theta) r*sin(theta) z', f'{_RHO} atan2(y,x) z'),
    'cylindrical': ('rho phi z', '1 rho 1', 'rho*cos(phi) rho*sin(phi) z', f'{_RHO} atan2(y,x) z'),
    'spherical': (
        'r theta phi',
        '1 r r*sin(theta)',
        'r*sin(theta)*cos(phi) r*sin(theta)*sin(phi) r*cos(theta)',
        f'sqrt(x^2+y^2+z^2) atan2({_RHO},z) atan2(y,x)',
    ),
    'elliptic': (
        'mu nu z',
        f'{_ELLIPTIC} {_ELLIPTIC} 1',
        'a*cosh(mu)*cos(nu) a*sinh(mu)*sin(nu) z',
        f'acosh({_COSH_MU}) atan2(y*{_COSH_MU},x*sqrt({_COSH_MU}^2-1)) z',
    ),
    'toroidal': (
        'tau sigma phi',
        f'a/{_TORUS} a/{_TORUS} a*sinh(tau)/{_TORUS}',
        f'a*sinh(tau)*cos(phi)/{_TORUS} a*sinh(tau)*sin(phi)/{_TORUS} a*sin(sigma)/{_TORUS}',
        f'ln((({_RHO}+a)^2+z^2)/(({_RHO}-a)^2+z^2))/2 atan2(2*a*z,x^2+y^2+z^2-a^2) atan2(y,x)',
    ),
}
CYCLES = ((0, 1, 2), (1, 2, 0), (2, 0, 1))
XYZ = [sym(name) for name in 'xyz']


@dataclass
class System:
    q: list
    h: list
    position: list = None  # x, y, z in the coordinates; a user's system may lack it
    dims: int = 3

    @property
    def volume(self):
        return sp.Mul(*self.h)

    def grad(self, f):
        return [f.diff(q) / h for q, h in zip(self.q, self.h)]

    def fluxes(self, F):
        """Each component times the area of its face."""
        return [self.h[j] * self.h[k] * F[i] for i, j, k in CYCLES]

    def div(self, F):
        return sp.Add(*(flux.diff(q) for flux, q in zip(self.fluxes(F), self.q))) / self.volume

    def curl(self, F):
        q, h = self.q, self.h
        return [((h[k] * F[k]).diff(q[j]) - (h[j] * F[j]).diff(q[k])) / (h[j] * h[k]) for _, j, k in CYCLES]

    def laplacian(self, f):
        return self.div(self.grad(f))

    def at(self, expression, point):
        """All coordinates are replaced at once: a parameter may have the name of one."""
        return expression.xreplace(dict(zip(self.q, point)))

    def tangent(self, point, parameter):
        """∂r/∂parameter in the local basis."""
        return [self.at(h, point) * q.diff(parameter) for h, q in zip(self.h, point)]

    def angles(self):
        """The coordinates in which a whole turn leads back to the same point."""
        return [q for q in self.q if self.position and all(returns_after_turn(x, q) for x in self.position)]


CARTESIAN = System(XYZ, [sp.S.One] * 3, XYZ)


def returns_after_turn(expression, angle):
    return vanishes(expression.subs(angle, angle + 2 * sp.pi) - expression)


def dot(F, G):
    return sp.Add(*(a * b for a, b in zip(F, G)))


def cross(F, G):
    return [F[j] * G[k] - F[k] * G[j] for _, j, k in CYCLES]


def coordinate_symbols(names, scale_texts, known):
    """A coordinate that is itself a factor of a scale factor is a distance, hence positive."""
    real = {name: sym(name) for name in names}
    factors = {factor for text in scale_texts for factor in sp.Mul.make_args(parse(text, {**known, **real}))}
    if len(real) < 3:
        raise UserError('Las tres coordenadas necesitan nombres distintos.')
    return {name: sp.Symbol(name, positive=True) if q in factors else q for name, q in real.items()}


def faults_of(system, inverse):
    """Warnings about a user's map to x, y, z and about its `inverse`, which may be None."""
    axes = [[x.diff(q) for x in system.position] for q in system.q]
    faults = []
    if not all(vanishes(dot(axes[i], axes[j])) for i, j, _ in CYCLES):
        faults.append('El sistema personalizado no es ortogonal: estas fórmulas no valen en él.')
    for q, h, axis in zip(system.q, system.h, axes):
        if not vanishes(dot(axis, axis) - h**2):
            faults.append(f'El factor de escala de {spoken(q)} no coincide con el que dan x, y, z.')
    at = dict(zip(system.q, (0.83, 0.61, 0.47)))
    handedness = value_and_size(dot(axes[0], cross(axes[1], axes[2])) / system.volume, at)
    if handedness and handedness[0] < 0:
        faults.append('El sistema es levógiro: el rotacional y las normales salen con el signo cambiado.')
    for q, back in zip(system.q, inverse or ()):
        found = value_and_size(CARTESIAN.at(back, system.position), at)
        if found and abs(found[0] - at[q]) > 1e-8:
            faults.append(f'La inversa no devuelve {spoken(q)}: la gráfica no será la del campo.')
    return faults
