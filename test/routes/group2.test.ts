import { testRouteGroup } from './testRouteGroup'

testRouteGroup(2)
