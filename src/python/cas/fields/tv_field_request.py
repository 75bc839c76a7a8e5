"""A request about a field, read: its coordinate system, its constants and its texts."""

import sympy as sp

from tv_coordinates import SYSTEMS, XYZ, System, coordinate_symbols, faults_of
from tv_core import UserError, parse, spoken, sym
from tv_values import has_value


class FieldRequest:
    """Constants stay letters until `valued` is asked. A name of the request wins over the engine's own I, E or gamma."""

    def __init__(self, request):
        self.request = request
        self.warnings = []
        self.is_scalar = request.get('kind') == 'scalar'
        self.names = {name: sym(name) for name in request.get('names') or ()}
        self.values = {}
        self._read_constants(dict(request.get('consts') or {}))
        self._read_system()

    def read(self, text, variables=()):
        """Among the names of this text alone, `variables` come first."""
        found = parse(text or '0', {**self.names, **{variable.name: variable for variable in variables}})
        if not isinstance(found, sp.Expr) or found.is_Matrix or not has_value(found) or found.has(sp.I):
            raise UserError(f'«{text}» no tiene un valor real.')
        return found

    def valued(self, expression, variables=()):
        """With the values of the constants, so that no letter is left but the variables."""
        found = expression.xreplace({name: value for name, value in self.values.items() if name not in variables})
        lacking = found.free_symbols - set(variables)
        if lacking:
            raise UserError(f'Falta el valor de {_listed(lacking)}. Asigna valores a las constantes.')
        if not has_value(found) or found.has(sp.I):
            raise UserError('Con esos valores de las constantes la expresión no tiene un valor real.')
        return found

    def function(self, text, variables):
        return self.valued(self.read(text, variables), variables)

    def number(self, text):
        return self.function(text, ())

    def vector(self, texts):
        """Three components, of which the plane reads two."""
        return [self.read(text, self.coordinates) for text in (*texts[: self.system.dims], '0', '0', '0')[:3]]

    def point(self):
        """The values of the constants and of the coordinates at the point in question; None when there is no point."""
        texts = self.request.get('point') or []
        if not any(texts):
            return None
        if len(texts) != self.system.dims or not all(texts):
            raise UserError(f'El punto tiene {self.system.dims} coordenadas: {_named(self.coordinates)}.')
        return {**self.values, **dict(zip(self.system.q, map(self.number, texts)))}

    def field(self):
        """[f], or the three components of F."""
        texts = [self.request.get('f')] if self.is_scalar else self.request.get('F') or []
        parts = self.vector(texts)[: 1 if self.is_scalar else 3]
        strays = sp.Tuple(*parts, *self.system.h).free_symbols - {*self.coordinates, *self.values}
        if strays:
            self.warnings.append(
                f'Se toma como constante lo que no es coordenada ni tiene valor en Constantes: {_listed(strays)}. '
                f'Las coordenadas son {_named(self.coordinates)}.'
            )
        return parts

    def valued_field(self):
        return [self.valued(part, self.coordinates) for part in self.field()]

    def valued_system(self):
        system = self.system
        return System(system.q, [self.valued(h, system.q) for h in system.h], system.position, system.dims)

    def inverse(self):
        """The coordinates in x, y, z; None when they were not given."""
        return self._map(self._inverse_texts, XYZ)

    def _read_constants(self, texts):
        """One may need others, as ω = 2πf does, whatever their order."""
        while texts:
            ready = [name for name, text in texts.items() if self.read(text).free_symbols <= self.values.keys()]
            # Without any, the first says what it lacks.
            for name in ready or list(texts)[:1]:
                value = self.number(texts.pop(name))
                self.names[name] = sp.Symbol(name, positive=True) if value.is_positive else sym(name)
                self.values[self.names[name]] = value

    def _read_system(self):
        request, name = self.request, self.request.get('system')
        if name == 'custom':
            names, scale, position, inverse = (request.get(key) or [] for key in ('coords', 'scale', 'toCart', 'fromCart'))
        elif name in SYSTEMS:
            names, scale, position, inverse = (column.split() for column in SYSTEMS[name])
        else:
            raise UserError(f'Sistema de coordenadas desconocido: {name}')
        if name in ('elliptic', 'toroidal'):
            self.names['a'] = self.number((request.get('params') or {}).get('a') or '1')
            if not self.names['a'].is_positive:
                raise UserError('El parámetro a debe ser positivo.')
        q = list(coordinate_symbols(names, scale, self.names).values())
        h = [self.read(text, q) for text in scale]
        if 0 in h:
            raise UserError('Un factor de escala no puede ser 0.')
        self.system, self._inverse_texts = System(q, h, self._map(position, q)), inverse
        if name == 'polar' and request.get('action') != 'identities':
            self.system.q, self.system.dims = [*q[:2], sp.Dummy('z', real=True)], 2
            self.system.position[2] = self.system.q[2]
        self.coordinates = self.system.q[: self.system.dims]
        if name == 'custom' and self.system.position:
            known = [factor.xreplace({k: v for k, v in self.values.items() if k not in q}) for factor in h]
            self.warnings += faults_of(System(q, known, self.system.position), self.inverse())
        if hidden := [c for c in self.values if c.name in {x.name for x in self.coordinates}]:
            self.warnings.append(f'Una coordenada no toma el valor dado en Constantes: {_listed(hidden)}.')

    def _map(self, texts, variables):
        if len(texts) < 3 or not all(texts):
            return None
        try:
            return [self.function(text, variables) for text in texts]
        except UserError as problem:
            self.warnings.append(f'No se usa el cambio de coordenadas. {problem}')
            return None


def _named(symbols):
    return ', '.join(map(spoken, symbols))


def _listed(symbols):
    return ', '.join(sorted(map(spoken, symbols)))
