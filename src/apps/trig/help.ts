import type { AppHelp } from '../../shell/panels/help.ts'

export default {
  summary:
    'Resuelve triángulos y los dibuja a escala, recorre el círculo unitario, convierte ángulos, comprueba identidades, resuelve ecuaciones e inecuaciones, plantea problemas de alturas y rumbos y analiza sinusoides.',
  tips: [
    'Un triángulo pide tres datos, al menos un lado. Con dos lados y un ángulo opuesto puede haber dos soluciones: la otra se dibuja a trazos.',
    'Arrastra un vértice del triángulo, o el punto P del círculo.',
    'Un campo en grados admite 40,5, 40°30′ y 40d30m. Los signos ° y ′ están en teclado+, en Funciones.',
    'En Ecuaciones los ángulos van en radianes; en Identidades, en la unidad de la barra de estado. ln es el logaritmo natural y log, el decimal.',
    'Un contraejemplo refuta una identidad. Que los dos lados coincidan en muchos puntos no la demuestra: eso lo intenta el CAS.',
    'Para escribir coordenadas o lados con coma decimal, sepáralos con punto y coma: 1,5; 2.',
  ],
  shortcuts: [
    ['▲ ▼', 'Recorre los campos y los resultados.'],
    ['◀ ▶', 'Cambia de modo o de opción, o mueve un deslizador.'],
    ['enter', 'Calcula, o marca la casilla elegida.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['menu', 'Ejemplos, ángulos notables, identidades y plantillas.'],
  ],
} satisfies AppHelp
