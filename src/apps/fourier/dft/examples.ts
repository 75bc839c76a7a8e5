export const DFT_EXAMPLES = [
  { label: 'Dos tonos (5 y 12 Hz)', expr: 'sin(2pi*5t) + 0.5sin(2pi*12t)', fs: 64, N: 64 },
  { label: 'Aliasing: 50 Hz se ven en 14', expr: 'sin(2pi*50t)', fs: 64, N: 64 },
  { label: 'Fuga espectral: 10.4 Hz', expr: 'sin(2pi*10.4t)', fs: 64, N: 64 },
  { label: 'Onda cuadrada de 4 Hz', expr: '(-1)^floor(8t)', fs: 256, N: 256 },
  { label: 'Modulación de amplitud', expr: '(1 + 0.6cos(2pi*3t))cos(2pi*20t)', fs: 100, N: 100 },
  { label: 'Oscilación amortiguada', expr: 'e^(-3t)sin(2pi*15t)', fs: 128, N: 256 },
] as const
