"""The derivatives that a student knows by heart."""

from dataclasses import dataclass

import sympy as sp


@dataclass(frozen=True)
class Known:
    """A function of the table: how its derivative is called, and the derivative itself in terms of the argument."""

    name: str  # with its article, as in «Derivada del seno»
    gives: object
    why: str = ''
    short: str = ''  # as in «Cadena en el seno»


TABLE = {
    sp.sin: Known('del seno', sp.cos, 'Es de la tabla, y vale con el ángulo en radianes.', 'el seno'),
    sp.cos: Known('del coseno', lambda u: -sp.sin(u), 'El coseno es el que cambia de signo; el seno, no.', 'el coseno'),
    sp.tan: Known('de la tangente', lambda u: sp.sec(u) ** 2, 'También se escribe 1 + tan² o 1/cos².', 'la tangente'),
    sp.cot: Known('de la cotangente', lambda u: -sp.csc(u) ** 2, '', 'la cotangente'),
    sp.sec: Known('de la secante', lambda u: sp.sec(u) * sp.tan(u), '', 'la secante'),
    sp.csc: Known('de la cosecante', lambda u: -sp.csc(u) * sp.cot(u), '', 'la cosecante'),
    sp.exp: Known('de la exponencial', sp.exp, 'La exponencial de base e es su propia derivada.', 'la exponencial'),
    sp.log: Known('del logaritmo', lambda u: 1 / u, 'Es de la tabla: la derivada de ln x es 1/x.', 'el logaritmo'),
    sp.asin: Known('del arcoseno', lambda u: 1 / sp.sqrt(1 - u**2), '', 'el arcoseno'),
    sp.acos: Known('del arcocoseno', lambda u: -1 / sp.sqrt(1 - u**2), '', 'el arcocoseno'),
    sp.atan: Known('del arcotangente', lambda u: 1 / (1 + u**2), '', 'el arcotangente'),
    sp.acot: Known('del arcocotangente', lambda u: -1 / (1 + u**2), '', 'el arcocotangente'),
    sp.sinh: Known('del seno hiperbólico', sp.cosh, '', 'el seno hiperbólico'),
    sp.cosh: Known('del coseno hiperbólico', sp.sinh, 'Aquí no hay cambio de signo.', 'el coseno hiperbólico'),
    sp.tanh: Known('de la tangente hiperbólica', lambda u: sp.sech(u) ** 2, '', 'la tangente hiperbólica'),
    sp.asinh: Known('del argumento sh', lambda u: 1 / sp.sqrt(u**2 + 1), '', 'el argumento sh'),
    sp.acosh: Known('del argumento ch', lambda u: 1 / sp.sqrt(u**2 - 1), '', 'el argumento ch'),
    sp.atanh: Known('del argumento th', lambda u: 1 / (1 - u**2), '', 'el argumento th'),
    sp.Abs: Known(
        'del valor absoluto', lambda u: u / sp.Abs(u), 'Vale 1 o −1, y no existe donde se anula.', 'el valor absoluto'
    ),
}
