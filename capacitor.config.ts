export default {
  appId: 'cn.chengyi.campus',
  appName: '澄翊智慧校园',
  webDir: 'dist',
  // The phones that the app is for: `vite.config.ts` builds for the same, and `index.html` tells older ones.
  // iOS is 16 by its project.
  android: {
    minWebViewVersion: 92,
    // Pictures of a service without a certificate, with which somebody tries the app.
    allowMixedContent: process.env.VITE_SERVICE?.startsWith('http:'),
  },
  // Small print can be enlarged with two fingers, as in any browser.
  zoomEnabled: true,
  plugins: {
    // Requests go out natively: the service then needs no rules for foreign origins.
    CapacitorHttp: { enabled: true },
    // Dark signs on light ground, also at night; above a page they go by its title. The hint keeps the
    // first page from jumping.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
  },
}
