export default {
  appId: 'cn.chengyi.campus',
  appName: '澄翊智慧校园',
  webDir: 'dist',
  // Requests go out natively: the service then needs no rules for foreign origins.
  plugins: { CapacitorHttp: { enabled: true } },
}
