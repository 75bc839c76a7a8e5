/** Every text of the shell, looked up by dotted keys with `translate`; `{name}` marks a value put in at run time. */
const SPANISH_TEXTS = {
  shell: {
    home: 'Inicio',
    screen: 'Pantalla',
    library: 'Biblioteca de apps',
    allAreas: 'Todas',
    areaFilter: 'Filtrar apps por área',
    chipsPrev: 'Ver áreas anteriores',
    chipsNext: 'Ver más áreas',
    loading: 'Cargando…',
    openError: 'No se pudo abrir «{name}»: {error}',
    downloadError:
      'No se pudo descargar «{name}». Puede que no haya conexión o que se haya publicado una versión nueva de Tavelo. Recarga la página para usarla.',
    reload: 'Recargar',
    blocked: '«{name}» está bloqueada en modo examen ({reason}).',
    soon: '«{name}» llegará en una próxima versión.',
    copied: 'Copiado',
    pasteHint: 'Usa Ctrl+V para pegar.',
    nothingToUndo: 'No hay nada que deshacer.',
    nothingToRedo: 'No hay nada que rehacer.',
    shiftOn: 'Shift activo',
    alphaOn: 'Alpha activo',
    offline: 'Sin conexión: Tavelo sigue funcionando con lo que ya está en caché.',
    offlineShort: 'SIN RED',
    result: 'Resultado: {text}',
    theme: 'Tema',
    tools: 'Controles del dispositivo',
    toDesktop: 'Cambiar a modo escritorio',
    toHandheld: 'Cambiar a modo calculadora',
    fullscreen: 'Pantalla completa',
    fullscreenNA: 'Pantalla completa no disponible.',
    fullscreenExit: 'Salir de pantalla completa',
    settings: 'Ajustes (shift + ⌂)',
    cas: {
      idle: 'CAS en espera',
      loading: 'Cargando CAS…',
      arriving: 'Se descarga el motor de álgebra, solo esta primera vez: {arrived}',
      ready: 'CAS listo',
      error: 'CAS no disponible',
      blocked: 'CAS bloqueado (modo examen)',
      loadError: 'No se pudo cargar el CAS: {error}',
    },
  },
  overlay: {
    close: 'Cerrar (esc)',
  },
  settings: {
    title: 'Ajustes',
    appearance: 'Apariencia',
    theme: 'Tema',
    layout: 'Diseño',
    layoutHandheld: 'Calculadora (vertical)',
    layoutDesktop: 'Escritorio (pantalla grande)',
    fontScale: 'Tamaño del texto en pantalla',
    showUpcoming: 'Mostrar en la biblioteca las apps que llegarán pronto',
    calc: 'Cálculo por defecto',
    angle: 'Modo de ángulo',
    angleRad: 'Radianes (RAD)',
    angleDeg: 'Grados (DEG)',
    angleGrad: 'Gradianes (GRA)',
    mode: 'Resultado',
    modeExact: 'Exacto',
    modeDecimal: 'Aproximado (decimal)',
    notation: 'Formato numérico',
    notationAuto: 'Normal',
    notationFix: 'FIX (decimales fijos)',
    notationSci: 'SCI (científica)',
    notationEng: 'ENG (ingeniería)',
    digits: 'Dígitos',
    keys: 'Teclado',
    keypad: 'Teclas a la vista',
    keySound: 'Sonido al pulsar teclas',
    keyVibrate: 'Vibración al pulsar teclas',
    vibrateNA: '(este dispositivo no vibra)',
    osKeyboard: 'Abrir el teclado del celular en las fórmulas',
    osKeyboardNote: '(desactivado, las fórmulas se escriben con el teclado de Tavelo)',
    osKeyboardNoteOn: '(activado, al tocar una fórmula se abre el teclado del celular)',
    language: 'Idioma',
    exam: 'Modo examen',
    examStart: 'Activar modo examen…',
    examStop: 'Salir del modo examen…',
    install: 'Instalar app',
    installBtn: 'Instalar Tavelo en este dispositivo',
    installed: 'Tavelo ya está instalada.',
    installNA:
      'El navegador no ofrece instalar ahora. En el menú del navegador busca «Instalar» o «Añadir a pantalla de inicio».',
    about: 'Acerca de',
    help: 'Ayuda',
    manual: 'Manual de usuario',
    reset: 'Restablecer datos',
    resetBtn: 'Borrar todos los datos…',
    resetConfirm:
      'Se borrarán el historial, las variables, los programas y los ajustes de todas las apps. No se puede deshacer.',
    resetYes: 'Sí, borrar todo',
    cancel: 'Cancelar',
    resetExam: 'No se pueden borrar los datos durante el modo examen.',
    defaultsNote:
      'El modo de ángulo es común a toda la calculadora (interruptor RAD·DEG·GRA de la barra de estado). Los demás valores son los de partida: las apps que ya tienen el suyo lo conservan.',
    author: 'Hecho para quien aprende y para quien enseña.',
  },
  exam: {
    title: 'Modo examen',
    intro:
      'Los datos actuales se apartan y el examen empieza en blanco. Al salir se borra todo lo hecho en el examen y vuelven tus datos.',
    locks: 'Qué se bloquea',
    apps: 'Apps concretas',
    pin: 'PIN del docente (opcional)',
    pinPh: '4 a 8 cifras',
    pinRepeat: 'Repite el PIN',
    pinMismatch: 'Los PIN no coinciden.',
    pinShort: 'El PIN debe tener de 4 a 8 cifras (solo números).',
    hidden: 'Se ocultarán: {list}',
    hiddenNone: 'No se ocultará ninguna app.',
    start: 'Empezar examen',
    badge: 'EXAMEN',
    led: 'Modo examen activo',
    since: 'Examen activo desde las {time} · {elapsed}',
    exitTitle: 'Salir del modo examen',
    exitPin: 'PIN del docente',
    exitNoPin: 'No se configuró PIN. Confirma para salir; se borrará todo lo hecho en el examen.',
    exit: 'Salir y borrar el examen',
    log: 'Registro',
    logStart: 'Inicio',
    logEnd: 'Fin ({duration})',
    logBadPin: 'PIN incorrecto',
    logEmpty: 'Sin registros todavía.',
    netBlocked: 'Conexión bloqueada en modo examen.',
  },
  catalog: {
    title: 'Catálogo',
    search: 'Buscar función, comando o constante',
    count: '{n} de {total}',
    none: 'Nada coincide con «{q}».',
    all: 'Todas las categorías',
    apps: 'Apps',
    category: 'Categoría',
    insert: 'Insertar',
    insertInCas: 'Insertar en CAS',
    example: 'Probar el ejemplo',
    open: 'Abrir la app',
    target: 'App: {app}',
    aliases: 'También: {list}',
    kinds: {
      funcion: 'función',
      comando: 'comando CAS',
      constante: 'constante',
      herramienta: 'herramienta',
      app: 'app',
    },
  },
  help: {
    title: 'Ayuda · {app}',
    general: 'Ayuda',
    tips: 'Consejos',
    shortcuts: 'Atajos',
  },
  pwa: {
    update: 'Nueva versión disponible',
    reload: 'Recargar',
    offlineReady: 'Listo para usarse sin conexión.',
  },
}

/**
 * A tree of any depth: each name leads to a text or to a further group. `shell.cas` is such a
 * group, so a valid path need not end at a text.
 */
interface Texts {
  [key: string]: string | Texts
}

/** The languages of the user interface. */
export const LANGUAGES: readonly { id: string; name: string; texts: Texts }[] = Object.freeze([
  { id: 'es', name: 'Español', texts: SPANISH_TEXTS },
])

/**
 * The tree that translate() asks first, shared by the whole module. A change holds for later calls
 * only: texts already on the page stay as they are until they are asked for again.
 */
let current: Texts = SPANISH_TEXTS

/**
 * Swaps the tree and does nothing else; the choice is neither saved nor announced from here.
 */
export function setLanguage(id: string): void {
  // An id that is not in LANGUAGES gives Spanish, even if another language was set before, so
  // `current` is never undefined and lookUp() always has a tree to start from.
  current = LANGUAGES.find((language) => language.id === id)?.texts ?? SPANISH_TEXTS
}

/** The text under a dotted key, with its placeholders filled; a key without a text gives itself. */
export function translate(key: string, values?: Record<string, unknown>): string {
  // Spanish fills the gaps of the chosen language key by key, so a partial translation is enough.
  // The second lookup runs only when the first finds nothing: an empty text or a group found in
  // the chosen language counts as found and hides the Spanish one.
  const text = lookUp(current, key) ?? lookUp(SPANISH_TEXTS, key)
  // Catches a missing key as well as one that stops at a group. `shell.cas` finds an object and
  // `shell.nothing` finds undefined; both come back as the key itself, so callers get a string in
  // every case.
  if (typeof text !== 'string') return key
  // Without values the placeholders stay visible: `catalog.count` gives `{n} de {total}`.
  if (!values) return text
  // With n = 3 and total = 40, `{n} de {total}` becomes `3 de 40`; with n alone it becomes `3 de
  // {total}`. Only own properties count, so a placeholder called `toString` would not pick up the
  // inherited method. The replacement is a function, so a `$&` inside a value is written as it is,
  // and braces inside a value are not filled again.
  return text.replace(/\{(\w+)\}/g, (whole, name) =>
    Object.hasOwn(values, name) ? String(values[name]) : whole,
  )
}

/**
 * Goes down one level for each part of the key: `shell.cas.ready` passes the groups `shell` and
 * `cas` and ends at `CAS listo`. The result may be a group, which translate() has to sort out.
 */
function lookUp(texts: Texts, key: string): string | Texts | undefined {
  let found: string | Texts | undefined = texts
  // The dot is the separator, so a name in the tree must not contain one: it could never be
  // reached.
  for (const part of key.split('.')) {
    // Once a step fails, `found` stays undefined for the remaining parts. The object check also
    // ends a path that goes on beyond a text: `shell.home.length` gives undefined, where plain
    // indexing would return the 6 letters of `Inicio`. Object.hasOwn keeps out inherited names
    // such as `constructor`.
    found = typeof found === 'object' && Object.hasOwn(found, part) ? found[part] : undefined
  }
  return found
}
